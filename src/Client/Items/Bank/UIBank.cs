using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The bank and the bag side by side. Things move one at a time, or two of them swap places.</summary>
[Window("UI/Bank 2025")]
public sealed class UIBank : ItemWindow
{
    /// <summary>What can be done with what is chosen.</summary>
    public enum ButtonMode { None, ToInventory, ToBank, Swap }

    [Required] public BankSide bank = null!, inventory = null!;
    [Required] public Button moveToInvButton = null!, swapButton = null!, moveToBankButton = null!;
    [Required] public TextLabel textItemCap = null!;
    /// <summary>Leads a controller to the button that can be used.</summary>
    [Required] public UIGamepadNav footer = null!;

    /// <summary>Whether the bank is only asked what became of a move.</summary>
    [PerVisit] static bool isChecking;

    bool isRowPressed;
    /// <summary>The side that the controller is in; its list may be empty.</summary>
    BankSide here = null!;

    public ButtonMode Mode { get; private set; }

    /// <summary>Opens the bank, as soon as the server has told what lies in it.</summary>
    public static void OpenBank()
    {
        if (Entity.myPlayerData.playerInventory.BankLoaded) GameWindows.Open<UIBank>();
        else PendingRequests.Send(new RequestLoadBank());
    }

    [ChatCommand("bank", Access = Access.Senior)] static void HandleBank() => OpenBank();

    /// <summary>Opens the bank, unless the player has given up waiting for it. The server may also open it unasked.</summary>
    internal static void ShowBank(ResponseLoadBank answer)
    {
        if (!isChecking && !PendingRequests.IsLate(answer) && !Player.IsOutOfPlay) GameWindows.Open<UIBank>();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GameWindows.Close<UILoot>();               // it lay over the inventory, and would cover these lists
        FollowItems();
        foreach (var side in (BankSide[])[bank, inventory])
        {
            side.list.tabs!.WhichTabsToShow(InventoryPool.TabsOfBag);
            Hear(side.list.OnItemClicked, _ =>
            {
                isRowPressed = true;
                EnterList(side);
            });
        }
        foreach (var button in (Button[])[moveToInvButton, swapButton, moveToBankButton]) Hear(button.Clicked, MoveClicked);
        showList();
        ToggleButtons();
        EnterList(inventory);
    }

    protected override void showList()
    {
        var owned = Entity.myPlayerData.playerInventory;
        bank.Show(owned.getBankedItems());
        inventory.Show(owned.GetItems());
        textItemCap.Text = InventoryPool.All[0].CountText(TabType.All);
    }

    void MoveClicked()
    {
        var (stored, own) = (bank.Chosen, inventory.Chosen);
        if (own?.isEquipped() == true)
        {
            UIMessageBox.ShowError("You can not bank equipped items!");
            return;
        }
        bank.Drop();
        inventory.Drop();
        if (stored != null && own != null) Move(new RequestBankSwap(own.ID, stored.ID));
        else if (own != null) Move(new RequestInvToBank(own.ID));
        else if (stored != null) Move(new RequestBankToInv(stored.ID));
    }

    static void Move<T>(Request<T> request) where T : Response => PendingRequests.Send(request, static answer =>
    {
        // It may have happened all the same.
        if (answer == null && PendingRequests.Send(new RequestLoadBank(), static _ => isChecking = false)) isChecking = true;
    });

    protected override void OnUpdate()
    {
        if (GameInput.Instance is not { Ready: true, IsUIMapActive: true } input || UIManager.IsDialogOpen
            || UIGamepadNav.FocusedWindowNav != null && !IsInFooter)
            return;
        if (input.UITabPrevPressedThisFrame()) BumperTab(-1);
        else if (input.UITabNextPressedThisFrame()) BumperTab(1);
        else if (input.UIWestPressedThisFrame())
            SwapAllTabs();
        else if (input.UINavigateLeftPressedThisFrame() || input.UINavigateRightPressedThisFrame() || input.UIFocusLeftPressedThisFrame()
            || input.UIFocusRightPressedThisFrame())
            SwitchList();
        else if (IsInFooter && input.UIListUpPressedThisFrame()) ExitFooter();
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        var mode = (ButtonMode)((bank.Chosen == null ? 0 : 1) + (inventory.Chosen == null ? 0 : 2));
        if (mode != Mode)
        {
            Mode = mode;
            ToggleButtons();
        }
        if (isRowPressed) JumpToMoveButton();
    }

    void ToggleButtons()
    {
        moveToInvButton.Interactable = Mode == ButtonMode.ToInventory;
        moveToBankButton.Interactable = Mode == ButtonMode.ToBank;
        swapButton.Interactable = Mode == ButtonMode.Swap;
        ExitFooter();
    }

    /// <summary>Leads a controller from the chosen item to what can be done with it.</summary>
    void JumpToMoveButton()
    {
        isRowPressed = false;
        if (Mode != ButtonMode.None && GameInput.LeadsWindows) footer.SetButtons([moveToInvButton, swapButton, moveToBankButton], true);
    }

    bool IsInFooter => UIGamepadNav.FocusedWindowNav == footer;

    void ExitFooter()
    {
        if (!IsInFooter) return;
        footer.SetButtons([], false);
        UIGamepadNav.ClearFocus(footer);
    }

    BankSide OtherSide => here == bank ? inventory : bank;

    void EnterList(BankSide side)
    {
        here = side;
        (bank.previewKey.IsActive, inventory.previewKey.IsActive) = (here == bank, here == inventory);
    }

    /// <summary>Turns to the next tab of this side, or to the one before.</summary>
    void BumperTab(int by)
    {
        ExitFooter();
        here.list.tabs!.Step(by);
    }

    /// <summary>Goes to all items of the other side.</summary>
    void SwapAllTabs()
    {
        OtherSide.list.tabs!.TabClicked(TabType.All);
        SwitchList();
    }

    void SwitchList()
    {
        ExitFooter();
        if (here.Chosen == null) here.list.rows.Selected = -1;
        EnterList(OtherSide);
        here.Lead();
    }

    public override void closeClick()
    {
        GameWindows.CloseChosen();
        base.closeClick();
    }
}
