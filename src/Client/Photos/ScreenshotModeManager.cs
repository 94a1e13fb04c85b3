using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Photos;

/// <summary>Photo mode. It lasts as long as this exists, and whatever ends it, the game is as it was before.</summary>
public sealed class ScreenshotModeManager : Singleton<ScreenshotModeManager>
{
    const float PhoneHeight = 780;

    /// <summary>All controls but the one that shows them again.</summary>
    [Required] public SceneObject[] controls = [];
    /// <summary>Hides the controls and shows them again: one button for each.</summary>
    [Required] public SceneObject VisibilityCanvas = null!, VisibilityOff = null!, VisibilitOn = null!;
    /// <summary>The corners of the picture, shown while no panel is open.</summary>
    [Required] public SceneObject TargetImage = null!;
    [Required] public SceneObject PosesPanel = null!, StickersCategoriesPanel = null!, LayersPanel = null!;
    /// <summary>Mark the buttons of these panels while they are open.</summary>
    [Required] public SceneObject posesMark = null!, stickersMark = null!, layersMark = null!;

    /// <summary>A sticker, and where it goes.</summary>
    [Required] public Template stickerPrefab = null!;
    [Required] public Transform StickersParent = null!;

    Apop? talk;
    bool hasNewStickers;

    public static bool IsActive => Instance is { IsRunning: true };

    /// <summary>Whether the player fights, so that his hero cannot stand still.</summary>
    public static bool IsInCombat =>
        Entity.mainPlayer is { currentState: Entity.State.Combat } || Combat.Instance?.inCombatProcess() == true;

    /// <summary>Whether there is a hero who can pose. Who has fallen waits for his respawn.</summary>
    static bool HasModel => Entity.mainPlayer is { IsSpawned: true, currentState: not Entity.State.Dead };

    /// <summary>Whether a list of poses or stickers is seen, which then scrolls with the wheel.</summary>
    public bool IsPickerPanelOpen => PosesPanel.IsActiveInScene || StickersCategoriesPanel.IsActiveInScene;

    public static void EnterScreenshotMode()
    {
        // Films, journeys and furnishing have the screen for themselves.
        if (Instance != null || GameHold.Has(Held.Windows) || Area.currentArea == null || !HasModel) return;
        // The place above the skills lies behind windows, such as the sheet with the button for this.
        bool isCovered = GameInput.Instance.OrNull()?.IsAnyWindowOrPanelOpen() == true;
        if (IsInCombat) Combat.Instance?.DisplayCombatMessage("You can't use screenshot mode in combat!", isCovered);
        else Templates.Make("UI/ScreenshotMode", Landmarks.GameAssets?.Transform);
    }

    [ChatCommand("screenshot")]
    static void HandleScreenshot()
    {
        if (IsActive) Instance!.AskToQuit();
        else EnterScreenshotMode();
    }

    /// <summary>Ends photo mode if the player wants to. Stickers that no photo shows yet are lost only after a question.</summary>
    [Bindable]
    public void AskToQuit()
    {
        if (!hasNewStickers || StickersParent.Children.Count == 0) QuitScreenshotMode();
        else UIConfirmation.Ask("Photo Mode", "No photo shows your stickers yet. Leave without one?", "Leave", () =>
        {
            if (this.IsAlive()) QuitScreenshotMode();
        }, "Stay");
    }

    public void QuitScreenshotMode()
    {
        Object.IsActive = false;
        Object.Destroy();
    }

    protected override void OnEnabled()
    {
        GameWindows.CloseAll(true);
        talk = Apop.Current;
        talk?.SuspendForCutscene();
        this.Hold(Held.Screen | Held.Windows);
        this.OnCancel(StepBack);
        Entity.mainPlayer?.StopWalking();
        // Thumbs need larger buttons; a tablet has no room for them.
        if (Platform.IsMobile && Screen.Width >= Screen.Height * SettingsManager.TabletAspectThreshold)
            Object.Get<CanvasScaler>()!.Reference = new(1920, PhoneHeight);
        Hear(Area.changingMaps, QuitScreenshotMode);
        Hear(BattleTextBouncer.damageDone, text =>
        {
            if (text is { targetEntity.isMainPlayer: true, damageAmount: > 0 }) QuitScreenshotMode();
        });
    }

    protected override void OnDisabled()
    {
        if (talk.OrNull() is not { } waits) return;
        if (CutsceneScreen.IsTaken) CutsceneScreen.PutBehind(waits);
        else if (Apop.IsActive) waits.Object.Destroy();         // another one has begun
        else waits.ResumeAfterCutscene();
    }

    protected override void OnUpdate()
    {
        if (Game.IsTalking || IsInCombat || !HasModel) QuitScreenshotMode();
    }

    /// <summary>Runs in frames in which nothing else takes the keys first.</summary>
    internal static void Steer()
    {
        if (Entity.mainPlayer is not { IsSpawned: true } || InputManager.IsTextInputFocused) return;
        if (InputManager.KeyPressedThisFrame(KeyBindings.ScreenshotModeKey)) HandleScreenshot();
    }

    [Bindable] public void TakeScreenShot() => Photographer.TakeScreenShot();

    /// <summary>Draws the world and the stickers, and nothing else of the interface.</summary>
    internal Texture? Photograph()
    {
        ScreenshotSticker.DeselectStickerIfAny();
        if (HUDManager.instance?.UICamera is not { } camera || UIManager.Instance is not { } overlays) return null;
        hasNewStickers = false;
        uint mask = camera.Mask;
        SceneObject[] all = [.. controls, VisibilityCanvas, overlays.Object];
        foreach (var part in all) part.IsHidden = true;
        camera.Mask = Layers.Mask("PhotoControls");
        try { return Screen.Photograph(false); }
        finally
        {
            camera.Mask = mask;
            foreach (var part in all) part.IsHidden = false;
        }
    }

    // These open a panel, or close it again.
    [Bindable] public void ShowPoses() => Toggle(PosesPanel);
    [Bindable] public void ShowStickerOptions() => Toggle(StickersCategoriesPanel);
    [Bindable] public void ToggleLayersPanel() => Toggle(LayersPanel);
    [Bindable] public void CloseAllPanels() => Open(null);

    /// <summary>Closes the open panel, or else ends photo mode. A panel that is hidden with all controls does not count.</summary>
    void StepBack()
    {
        if (IsPickerPanelOpen || LayersPanel.IsActiveInScene) CloseAllPanels();
        else AskToQuit();
    }

    void Toggle(SceneObject panel) => Open(panel.IsActive ? null : panel);

    void Open(SceneObject? panel)
    {
        var closed = posesMark.IsActive ? posesMark : stickersMark.IsActive ? stickersMark : layersMark.IsActive ? layersMark : null;
        PosesPanel.IsActive = posesMark.IsActive = panel == PosesPanel;
        StickersCategoriesPanel.IsActive = stickersMark.IsActive = panel == StickersCategoriesPanel;
        LayersPanel.IsActive = layersMark.IsActive = panel == LayersPanel;
        TargetImage.IsActive = panel == null;
        ScreenshotSticker.DeselectStickerIfAny();
        // Keys and controllers go on in the panel, and afterwards at its button.
        var next = panel == null ? closed?.GetAbove<Button>()
            : (panel.GetBelow<ScrollView>()?.Content?.Object ?? panel).GetBelow<Control>();
        if (next != null) UiEvents.Selected = next.Object;
    }

    /// <summary>Puts a sticker on the picture.</summary>
    public void SpawnSticker(StickerData data)
    {
        if (data.sticker == null || stickerPrefab.Instantiate(StickersParent).GetBelow<ScreenshotSticker>() is not { } made) return;
        made.Setup(data.sticker, data.initialSize, data.initiallyFlipped);
        made.Select();
        hasNewStickers = true;
    }

    // What is on the picture stays.
    [Bindable] public void SetVisible() => SetVisibility(true);
    [Bindable] public void SetInvisible() => SetVisibility(false);

    void SetVisibility(bool visible)
    {
        foreach (var part in controls) part.IsActive = visible;
        (VisibilityOff.IsActive, VisibilitOn.IsActive) = (visible, !visible);
        UiEvents.Selected = visible ? VisibilityOff : VisibilitOn;       // the same press of a controller undoes it
        ScreenshotSticker.DeselectStickerIfAny();
    }
}
