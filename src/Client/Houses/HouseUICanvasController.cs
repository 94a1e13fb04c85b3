using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Houses;

/// <summary>Lies over the player's own house, and lets him furnish it. It gets the controller's buttons before the windows do.</summary>
[RunOrder(-110)]
public sealed class HouseUICanvasController : Singleton<HouseUICanvasController>
{
    const string Saved = "<color=green>House saved successfully!</color>";
    const string Unreadable = "<color=yellow>The plan of this house makes no sense. Clear the house to begin anew.</color>";

    [Required] public SceneObject houseOwnerControls = null!, houseEditControls = null!, houseLayerControls = null!;
    [Required] public SceneObject houseItemControlsLeft = null!, houseItemControlsRight = null!;
    /// <summary>The place of the list of furniture.</summary>
    [Required] public SceneObject contentWrapper = null!;
    /// <summary>Where lines rise.</summary>
    [Required] public SceneObject notices = null!;
    /// <summary>The list of furniture.</summary>
    [Required] public Template houseInventoryPrefab = null!;
    [Required] public HouseItemToolbar toolbar = null!;
    /// <summary>Leads a controller, or the arrow keys, over all buttons here and the list.</summary>
    [Required] public UIGamepadNav nav = null!;

    SceneObject? inventoryInstance;
    bool isAsking, ownerNavFocused;

    internal static void CreateForHouse()
    {
        if (HouseItemManager.Instance != null && Area.isHouseOwner) Templates.Make("UI/HouseUICanvas", Area.currentAreaGO?.Transform);
    }

    protected override void OnEnabled()
    {
        Hear(GameHold.Changed, _ => Refresh());
        Hear(SettingsManager.WindowScaleUpdated, FitWindows);
        // Another room has a plan of its own.
        Hear(Area.changingMaps, ForceExitEditMode);
        Hear(Entity.DeathStarted, it =>
        {
            if (it.isMainPlayer) ForceExitEditMode();
        });
        FitWindows(SettingsManager.WindowScale);
        Refresh();
    }

    void FitWindows(float scale)
    {
        if (Object.Get<CanvasScaler>() is { } scaler) scaler.Reference = scaler.Reference with { Y = HUDCanvas.WindowHeight(scale) };
    }

    protected override void OnUpdate()
    {
        if (GameInput.Instance is not { Ready: true } input || UIManager.IsDialogOpen) return;
        if (!HouseItemManager.IsEditMode) LeadOwner(input);
        else if (toolbar.ForegroundButton is { } button && input.UIWestPressedThisFrame()) nav.SelectButtonOf(button);
    }

    /// <summary>At home the controller's button for the character leads to the owner's buttons.</summary>
    void LeadOwner(GameInput input)
    {
        if (!ownerNavFocused)
        {
            if (!houseOwnerControls.IsActive || !InputManager.InputEnabled) return;
            if (!GameInput.GamepadActionPressed(input.inputActions.Player.Get("OpenCharacter")!)) return;
            input.EnableUIMap();
            FocusOwner(true);
        }
        else if (!houseOwnerControls.IsActive || !input.IsUIMapActive) FocusOwner(false);
        else
        {
            input.RefreshUIGrace();
            if (input.UIWestPressedThisFrame()) nav.SelectButtonOf(houseOwnerControls);
        }
    }

    void FocusOwner(bool on)
    {
        ownerNavFocused = on;
        this.OnCancel(on ? LeaveOwner : null);
        Refresh();
    }

    void LeaveOwner()
    {
        FocusOwner(false);
        GameInput.Instance?.EnablePlayerMap();
    }

    /// <summary>Shows what fits to what the player does.</summary>
    internal void Refresh()
    {
        bool isEditing = HouseItemManager.IsEditMode && !isAsking, hasItem = isEditing && HouseItemManager.Instance?.selectedItem != null;
        houseOwnerControls.IsActive = !HouseItemManager.IsEditMode && !isAsking && !GameHold.Has(Held.Hud);
        houseEditControls.IsActive = houseLayerControls.IsActive = contentWrapper.IsActive = isEditing;
        houseItemControlsLeft.IsActive = houseItemControlsRight.IsActive = hasItem;
        nav.Enabled = isEditing || ownerNavFocused && houseOwnerControls.IsActive;
        toolbar.RefreshLayerControls();
    }

    [Bindable]
    public void EnterEditMode()
    {
        if (HouseItemManager.Instance is not { } house || HouseItemManager.IsEditMode) return;
        HUDCanvas.CloseAllWindowss();
        if (Entity.mainPlayer?.moveUpdater is { isWalking: true })
        {
            ChatLines.Add("<color=yellow>You must stop moving before entering edit mode.</color>");
            return;
        }
        if (!house.IsReadable)
        {
            ShowStatusText(Unreadable);
            return;
        }
        FocusOwner(false);
        house.SetEditMode(true);
        this.Hold(Held.Screen | Held.Windows | Held.People | Held.Things);
        Refresh();
        inventoryInstance = houseInventoryPrefab.Instantiate(contentWrapper.Transform);
    }

    /// <summary>Ends furnishing. What is not saved stays as it is.</summary>
    public void ForceExitEditMode()
    {
        if (!HouseItemManager.IsEditMode) return;
        HouseItemManager.Instance!.SetEditMode(false);
        inventoryInstance?.Destroy();
        this.Hold(Held.Nothing);
        Refresh();
    }

    /// <summary>Ends furnishing, and asks first if something is not saved.</summary>
    [Bindable]
    public void ExitEditMode()
    {
        if (HouseItemManager.Instance is { IsDirty: true })
            Ask("Exit Edit Mode", "Exit without saving changes? Unsaved changes will be lost.", "Exit", static house =>
            {
                house.ResetFrame();
                Instance?.ForceExitEditMode();
            }, "Stay");
        else ForceExitEditMode();
    }

    /// <summary>Asks first if a journey would lose what is not saved. If the server keeps the player here, he goes on furnishing.</summary>
    internal static void BeforeLeaving(Action go, Action? stay)
    {
        if (Instance is not { } canvas || HouseItemManager.Instance is not { HasUnsaved: true }) go();
        else canvas.Ask("Leave House", "Leave without saving changes? Unsaved changes will be lost.", "Leave", _ => go(), "Stay", stay);
    }

    [Bindable]
    public void OnSaveClicked()
    {
        if (HouseItemManager.Instance is not { HouseID: > 0 } house || Entity.mainPlayer?.Frame is not { } frame) return;
        house.Save(frame, failure => Tell(house, failure));
    }

    [Bindable]
    public void OnClearHouseClicked() => Ask("Clear House", "Are you sure you want to remove ALL items from your entire house?", "Clear",
        static house => Clear(house, "*"));

    [Bindable]
    public void OnClearRoomClicked() => Ask("Clear Room", "Are you sure you want to remove all items from this room?", "Clear",
        static house => Clear(house, Entity.mainPlayer?.Frame));

    static void Clear(HouseItemManager house, string? frame)
    {
        if (house.HouseID > 0 && frame != null) house.Clear(frame, failure => Tell(house, failure));
    }

    /// <summary>Tells how saving has ended, also when the player has left. What was moved since then is still to be saved.</summary>
    static void Tell(HouseItemManager house, string? failure)
    {
        string news = failure == null ? Saved : $"<color=red>{failure}</color>";
        if (!house.IsAlive()) ChatLines.Add(news);
        else if (failure != null || HouseItemManager.IsEditMode && house.IsDirty) ShowStatusText(news);
        else
        {
            Instance?.ForceExitEditMode();
            ChatLines.Add(news);
        }
    }

    void Ask(string title, string question, string yes, Action<HouseItemManager> onYes, string no = "Cancel", Action? onNo = null)
    {
        HideEditCanvas();
        UIConfirmation.Ask(title, question, yes, () => End(onYes), no, () =>
        {
            onNo?.Invoke();
            End(static _ => { });
        }, blocksScreen: false);
    }

    void End(Action<HouseItemManager> act)
    {
        if (!this.IsAlive()) return;
        if (HouseItemManager.Instance is { } house) act(house);
        RestoreEditCanvas();
    }

    void HideEditCanvas()
    {
        isAsking = true;
        Refresh();
    }

    void RestoreEditCanvas()
    {
        isAsking = false;
        Refresh();
    }

    /// <summary>Lets a line rise over the room, such as "You have no more of that item.", in place of the last one.</summary>
    public static void ShowStatusText(string message)
    {
        if (Instance is not { } canvas) return;
        Util.DestroyChildren(canvas.notices.Transform);
        if (Templates.Make("UI/QuestRewardText", canvas.notices.Transform)?.GetBelow<TextLabel>(true) is { } label) label.Text = message;
    }
}
