using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Skills;
using Everglow.Ui;

namespace Everglow.Fight;

/// <summary>The skill bar: knows the button of each slot. With a controller it is opened before a skill is chosen.</summary>
public sealed class UISkillSlots : Singleton<UISkillSlots>
{
    readonly SortedList<int, SkillSlotButton> _bySlotNum = [];
    readonly PointerEvent press = new();
    int _selectedSlot = -1;

    public MaximumSkillHoldBar? HoldBar;
    /// <summary>The controller's buttons that open the bar; shown while it is closed.</summary>
    public SceneObject[] openers = [];

    /// <summary>Whether a controller is choosing a skill now.</summary>
    public static bool SelectionModeActive { get => InputManager.IsChoosingSkill; private set => InputManager.IsChoosingSkill = value; }
    /// <summary>Whether the controller's buttons are used for skills only.</summary>
    public static bool HasController => InputManager.ControllerHasSkills;
    static int QuickCastFrame = -1;
    /// <summary>Whether the press that has opened the bar has already used a skill.</summary>
    public static bool QuickCastThisFrame => QuickCastFrame == Host.Current.Clock.Frame;

    protected override void OnCreated()
    {
        base.OnCreated();
        _selectedSlot = InputManager.SelectedSkillSlot;
        var buttons = new List<SkillSlotButton>();
        Object.GetAllBelow(buttons, true);
        foreach (var button in buttons) Register(button);
    }

    protected override void OnEnabled()
    {
        Hear(LastUsedInputDevice.Changed, SuitDevice);
        SuitDevice();
    }

    /// <summary>Only with a controller the bar rests lower, and only with a keyboard the numbers are keys.</summary>
    void SuitDevice()
    {
        if (!LastUsedInputDevice.IsGamepad) Lift(true);
        foreach (var button in _bySlotNum.Values) button.ShowNumber(LastUsedInputDevice.IsKeyboardMouse);
    }

    public void Register(SkillSlotButton button)
    {
        _bySlotNum[button.SlotNum] = button;
        button.SetInputIconSelected(SelectionModeActive);
    }

    public void Unregister(SkillSlotButton button)
    {
        if (_bySlotNum.GetValueOrDefault(button.SlotNum) == button) _bySlotNum.Remove(button.SlotNum);
    }

    public SkillSlotButton? GetSlot(int slotNum) => _bySlotNum.GetValueOrDefault(slotNum);
    public IList<SkillSlotButton> GetSlots() => _bySlotNum.Values;

    /// <summary>Shows for which skills the player has enough energy.</summary>
    public void checkSkillMana()
    {
        foreach (var button in _bySlotNum.Values) button.checkMana();
    }

    /// <summary>Takes the skills of the player's class.</summary>
    internal static void Take(ResponseActions skills)
    {
        foreach (string effect in skills.particleList ?? [])
            ParticlesManager.Instance?.QueueClassParticle(effect, Entity.mainPlayer?.classBundle);
        Entity.myPlayerData.ClassData.setSkills(skills.skillList);
        RenewSkills(true);
    }

    public void OpenSelectionMode() => SetSelectionMode(true);
    public void CloseSelectionMode() => SetSelectionMode(false);

    void SetSelectionMode(bool on)
    {
        SelectionModeActive = on;
        foreach (var button in _bySlotNum.Values) button.SetInputIconSelected(on);
        foreach (var sign in openers) sign.IsActive = !on;
        Slide(on);
        SuitDevice();
    }

    public void OpenAndCastFirstSkill()
    {
        OpenSelectionMode();
        QuickCastFrame = Clock.Frame;
        CastSlot(0);
    }

    /// <summary>Presses a slot's button as the mouse would.</summary>
    public void CastSlot(int slotNum)
    {
        if (GetSlot(slotNum) is not { } button) return;
        UiEvents.Send<IPointerDown>(button.Object, press);
        UiEvents.Send<IPointerUp>(button.Object, press);
    }

    public void ShowSelection(int slotNum)
    {
        Show(true);
        if (slotNum != _selectedSlot) Select(_selectedSlot, false);
        Select(_selectedSlot = slotNum, true);
    }

    void Select(int slot, bool on)
    {
        if (GetSlot(slot) is not { } button) return;
        button.SetSelected(on);
        button.SetInputIconSelected(on);
    }

    public static void SetVisible(bool show)
    {
        if (Instance?.Object.Get<CanvasGroup>() is not { } group) return;
        group.Alpha = show ? 1 : 0;
        group.Interactable = group.BlocksPointer = show;
    }

    /// <summary>Reloads the skills of the class.</summary>
    /// <param name="cdClear">Whether all cooldowns are reset.</param>
    public static void RenewSkills(bool cdClear)
    {
        foreach (var button in Instance?.GetSlots() ?? [])
        {
            button.SpawnIcons();
            if (cdClear) button.Reset();
        }
    }

    public static void Show(bool show)
    {
        SetVisible(show);
        Lift(true);
    }

    /// <summary>Moves the bar up, or back down.</summary>
    public static void Slide(bool open)
    {
        if (open) SetVisible(true);
        Lift(open);
    }

    internal static void Lift(bool up)
    {
        if (Instance?.Object.Get<UIMovementTransform>() is { } slide) slide.MakeMoveIndex(up ? 1 : 0);
    }
}
