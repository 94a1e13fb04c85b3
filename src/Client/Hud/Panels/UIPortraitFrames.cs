/*
 * Lists the frames the player may wear and previews the pressed one on his HUD panel. A preview
 * changes only the panel, never the player's own portraitFrame, so Worn still tells what to go
 * back to on closing. Saving only queues a request; the mark moves when OnUpdate sees that Worn
 * has changed.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>The portrait frames that the player owns. The selected one is tried on the HUD and worn once it is saved.</summary>
public sealed class UIPortraitFrames : Component
{
    [Required] public RowList list = null!;
    [Required] public NameplatePortraitFixerData looks = null!;

    List<PortraitFrameId> frames = [];
    PortraitFrameId? lastEquippedFrame;

    static PortraitFrameId Worn => Entity.mainPlayer?.portraitFrame ?? PortraitFrameId.Default;

    protected override void OnEnabled()
    {
        // Default goes first even if it is not among the owned ids, and repeats are dropped: 3, 5,
        // 3 gives Default, 3, 5. Rows are looked up in this list by their index.
        frames = [.. (Entity.myPlayerData.Info?.ownedPortraitFrames ?? []).Select(static id => (PortraitFrameId)id)
            .Prepend(PortraitFrameId.Default).Distinct()];
        Hear(list.Pressed, index => PreviewFrameOnHud(frames[index]));
        MarkEquippedFrame();
        // IndexOf gives -1 for a worn frame that is not listed, which selects the Default row.
        list.Selected = Math.Max(frames.IndexOf(Worn), 0);
    }

    protected override void OnUpdate()
    {
        if (lastEquippedFrame != Worn) MarkEquippedFrame();
    }

    /// <summary>A frame that was not saved is taken off again.</summary>
    protected override void OnDisabled() => PreviewFrameOnHud(Worn);

    void MarkEquippedFrame()
    {
        // Has to be set before the rows are shown, because Fill compares each frame with it.
        lastEquippedFrame = Worn;
        list.Show(frames, Fill);
    }

    void Fill(SceneObject row, PortraitFrameId frame)
    {
        var look = looks.FindByFrame(frame);
        row.FindDeep("Title")!.Get<TextLabel>()!.Text = look?.displayName ?? "";
        row.FindDeep("Description")!.Get<TextLabel>()!.Text = look?.description ?? "";
        if (look?.portraitSprite is { } picture) row.FindDeep("Frame")!.Get<Image>()!.Sprite = picture;
        row.FindDeep("Saved")!.IsActive = frame == lastEquippedFrame;
    }

    static void PreviewFrameOnHud(PortraitFrameId frame) => HUDCanvas.instance.OrNull()?.playerInfoPanel.SetPortraitFrame(frame);

    [Bindable]
    public void SaveSelectedFrame()
    {
        if (list.Selected >= 0) Tellum.Instance?.queuePortraitSave((int)frames[list.Selected]);
    }
}
