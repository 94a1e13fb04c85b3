using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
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
    const float PhoneHeight = 900;

    /// <summary>All controls but the one that shows them again.</summary>
    [Required] public SceneObject[] controls = [];
    /// <summary>Hides the controls and shows them again.</summary>
    [Required] public SceneObject visibility = null!, hide = null!, show = null!;
    /// <summary>The corners of the picture, shown while no panel is open.</summary>
    [Required] public SceneObject target = null!;
    /// <summary>Poses, stickers and layers, and what marks the button of each while it is open.</summary>
    [Required] public SceneObject[] panels = [], marks = [];

    /// <summary>A sticker, and where it goes.</summary>
    [Required] public Template stickerPrefab = null!;
    [Required] public SceneObject stickersParent = null!;

    Apop? talk;

    public static bool IsActive => Instance is { IsRunning: true };

    /// <summary>Whether the player fights, so that his hero cannot stand still.</summary>
    public static bool IsInCombat =>
        Entity.mainPlayer is { currentState: Entity.State.Combat } || Combat.Instance?.inCombatProcess() == true;

    /// <summary>Whether there is a hero who can pose. Who has fallen waits for his respawn.</summary>
    static bool HasModel => Entity.mainPlayer is { IsSpawned: true, currentState: not Entity.State.Dead };

    /// <summary>Whether a list of poses or stickers is open, which then scrolls with the wheel.</summary>
    public bool IsPickerPanelOpen => panels[0].IsActive || panels[1].IsActive;

    public static void EnterScreenshotMode()
    {
        // Films, journeys and furnishing have the screen for themselves.
        if (Instance != null || GameHold.Has(Held.Windows) || Area.currentArea == null || !HasModel) return;
        if (IsInCombat) Combat.Instance?.DisplayCombatMessage("You can't use screenshot mode in combat!");
        else Templates.Make("UI/ScreenshotMode", Landmarks.GameAssets?.Transform);
    }

    [ChatCommand("screenshot")]
    static void HandleScreenshot()
    {
        if (IsActive) Instance!.QuitScreenshotMode();
        else EnterScreenshotMode();
    }

    [Bindable]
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
    internal static void Steer(GameInput input)
    {
        if (Entity.mainPlayer is not { IsSpawned: true } || InputManager.IsTextInputFocused) return;
        if (InputManager.KeyPressedThisFrame(Key.PrintScreen)) Photographer.TakeScreenShot();
        if (InputManager.KeyPressedThisFrame(KeyBindings.ScreenshotModeKey)) HandleScreenshot();
        else if (IsActive && input.UICancelControlPressedThisFrame()) Instance!.QuitScreenshotMode();
    }

    [Bindable] public void TakeScreenShot() => Photographer.TakeScreenShot();

    /// <summary>Draws the world and the stickers, and nothing else of the interface.</summary>
    internal Texture? Photograph()
    {
        ScreenshotSticker.DeselectStickerIfAny();
        if (HUDManager.instance?.UICamera is not { } camera) return null;
        uint mask = camera.Mask;
        SceneObject[] all = [.. controls, visibility];
        foreach (var part in all) part.IsHidden = true;
        camera.Mask = Layers.Mask("PhotoControls");
        try { return Screen.Photograph(false); }
        finally
        {
            camera.Mask = mask;
            foreach (var part in all) part.IsHidden = false;
        }
    }

    /// <summary>Opens a panel, or closes it again.</summary>
    [Bindable] public void TogglePanel(int panel) => ShowPanel(panels[panel].IsActive ? -1 : panel);
    [Bindable] public void CloseAllPanels() => ShowPanel(-1);

    void ShowPanel(int panel)
    {
        for (int i = 0; i < panels.Length; i++) panels[i].IsActive = marks[i].IsActive = i == panel;
        target.IsActive = panel < 0;
        ScreenshotSticker.DeselectStickerIfAny();
    }

    /// <summary>Shows or hides the controls. What is on the picture stays.</summary>
    [Bindable]
    public void SetVisibility(bool visible)
    {
        foreach (var part in controls) part.IsActive = visible;
        (hide.IsActive, show.IsActive) = (visible, !visible);
        UiEvents.Selected = visible ? hide : show;  // the same press of a controller undoes it
        ScreenshotSticker.DeselectStickerIfAny();
    }
}
