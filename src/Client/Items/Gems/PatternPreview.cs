using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>A gem, or a trait for gems, and all that can be done with it.</summary>
[Window("UI/PatternPreview")]
public sealed partial class PatternPreview : UIWindow
{
    [Required] public TextLabel itemName = null!, itemName_gembox = null!, origItemName_gembox = null!, Level = null!, origItemName = null!,
        damageVal = null!, gemInfoLabel = null!;
    [Required] public Image miniIcon_gembox = null!, rarity_gembox = null!;
    [Required] public GemStats stats = null!;
    [Required] public Button ButtonMain = null!, keepButton = null!, deleteButton = null!, btnKeepOld = null!, btnTakeNew = null!;
    [Required] public Button btnUpgrade = null!, btnTransfer = null!, btnReroll = null!, btnHelp = null!, btnShowMax = null!;
    [Required] public SceneObject gemUpgradePanel = null!, gemHelp = null!, helpUpgrade = null!, helpTransfer = null!, helpReroll = null!,
        gemPage = null!;
    [Required] public GemUpgradeScreen upgradeScreen = null!;
    [Required] public ScrollView mainScroll = null!;
    [Required] public UIGamepadNav nav = null!;

    Item item = new();
    Pattern gem = new();
    Pattern? rerollCandidate;
    Button?[] allButtons = [];
    bool showMax, helpOpen, isRefreshPending;

    /// <summary>The window that is open.</summary>
    public static PatternPreview? Instance { get => field.OrNull(); private set; }
    /// <summary>Whether it lies over the list that it was opened from.</summary>
    public static bool CoversList => Instance is { isExtended: true };

    bool IsLoose => item is PatternInventoryItem;
    bool IsInItem => item is InventoryItem { ItemType: not iType.Pattern };
    bool IsLootPattern => item is InventoryItem { LootID: >= 0 };
    bool IsOffer => item is ShopItem;
    TabType Family => Pattern.TabOf(item.isTrait ? item.EquipSpot : gem.EquipSpot);

    /// <summary>Opens a gem in place of the last one.</summary>
    /// <param name="item">A gem from the bag, the loot bag or a shop; the item that it is set into; or a trait from a shop.</param>
    public static PatternPreview? Open(Item item)
    {
        if (Instance is { } open && open.IsShowing(item)) return open;
        GameWindows.Close(Instance?.Object);
        bool isOverPage = item is InventoryItem { ItemType: not iType.Pattern };
        var window = GameWindows.Open<PatternPreview>(!isOverPage);
        window?.setup(item);
        return window;
    }

    bool IsShowing(Item other) =>
        (item.GetType(), item.ID) == (other.GetType(), other.ID) && (item as InventoryItem)?.LootID == (other as InventoryItem)?.LootID;

    protected override void OnCreated() => allButtons = nav.buttons;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.OnCancel(CloseClicked);
        Instance = this;
        var owned = Entity.myPlayerData.playerInventory;
        Hear(owned.patternItemUpdated, () => isRefreshPending = true);
        Hear(owned.itemUpdated, _ => isRefreshPending = true);
        Hear(Loot.Bag.LootUpdated, () => isRefreshPending = true);
        Hear(itemList.OnItemClicked, OnItemSelected);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (Instance == this) Instance = null;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (rerollCandidate != null) SendRerollChoice(false);
    }

    void setup(Item shown)
    {
        (item, gem) = (shown, shown.ItemPattern ?? new() { Name = shown.Name, EquipSpot = shown.EquipSpot });
        ShowHead();
        if (IsOffer) Extend();
        Refresh();
        if (upgradeScreen.Object.IsActive) upgradeScreen.Fill(gem);
        if (GameInput.LeadsWindows && !isExtended) LeadIn();
    }

    protected override void OnLateUpdate()
    {
        if (isRefreshPending) RefreshView();
    }

    /// <summary>Shows what has become of the gem, and closes when the player no longer has it.</summary>
    void RefreshView()
    {
        isRefreshPending = false;
        if (!IsOffer)
        {
            if (Present is not { } present || IsInItem && present.ItemPattern == null)
            {
                closeClick();
                return;
            }
            if (present.ItemPattern is { } pattern && pattern != gem)
            {
                (rerollCandidate, showMax) = (null, false);
                if (transferMode) Shrink();
                setup(present);
            }
        }
        if (isExtended) RebuildPickList();
    }

    Item? Present
    {
        get
        {
            var owned = Entity.myPlayerData.playerInventory;
            if (item is InventoryItem { LootID: >= 0 } found) return Loot.Bag.Find(found.ID, found.LootID);
            if (!IsLoose) return owned[item.ID];
            return owned.getPattern(item.ID) is { } loose ? new PatternInventoryItem(loose) : null;
        }
    }

    void ShowHead()
    {
        string family = Family.ToString();
        miniIcon_gembox.Sprite = ListTab.LoadIcon(Family);
        if (item is ShopItem { isTrait: true } trait)
        {
            (itemName.Text, itemName_gembox.Text, origItemName_gembox.Text) = ("Trait", trait.Name ?? "", GemWords.Details(trait));
            (Level.Text, rarity_gembox.Color) = ($"Apply {trait.Name} to one of your {family} gems", Color.White);
            return;
        }
        itemName.Text = family + " Gem";
        itemName_gembox.Text = gem.DisplayName + " Gem";
        origItemName_gembox.Text = GemWords.Details(gem);
        (Level.Text, rarity_gembox.Color) = ($"Apply this Gem to any of your {family}s", gem.GetColorCode());
        Level.Object.IsActive = !IsInItem;
    }

    void Refresh()
    {
        UpdateStatDisplay();
        UpdateGemControls();
        UpdateButtonVisibility();
    }

    void UpdateStatDisplay()
    {
        origItemName.Text = TargetLine;
        stats.Object.IsActive = !item.isTrait;
        damageVal.Object.IsActive = !item.isTrait && Family != TabType.Misc && gem.Base > 0;
        damageVal.Text = ItemWords.Damage(gem);
        if (selectedItem != null && !NeedsGem) stats.Show(gem.Stats, (selectedItem.ItemPattern ?? new()).Stats);
        else if (rerollCandidate != null) stats.Show(rerollCandidate.Stats, gem.Stats);
        else stats.Show(showMax && gem.MaxStats is { } most ? most.Stats : gem.Stats);
    }

    /// <summary>Shows how the gem can be improved, and what that costs.</summary>
    void UpdateGemControls()
    {
        bool isPlain = !IsOffer && !isExtended && !gem.IsDefault && rerollCandidate == null, canChange = isPlain && !IsLootPattern;
        bool upgrade = canChange && GemUpgrade.CanUpgrade(gem), transfer = canChange && GemUpgrade.CanTransfer(gem);
        bool reroll = canChange && GemUpgrade.CanReroll(gem);
        string? info = rerollCandidate != null ? GemUpgrade.RerollLine : isPlain ? GemUpgrade.DetailLine(gem) : null;
        SetShown(btnUpgrade, upgrade);
        SetShown(btnTransfer, transfer);
        SetShown(btnReroll, reroll);
        bool isAny = upgrade || transfer || reroll;
        SetShown(btnHelp, isAny);
        SetShown(btnShowMax, isPlain && gem.MaxStats != null);
        btnShowMax.Text = showMax ? "Show Current" : "Show Max";
        gemHelp.IsActive = helpOpen && isAny;
        helpUpgrade.IsActive = upgrade;
        helpTransfer.IsActive = transfer;
        helpReroll.IsActive = reroll;
        (gemInfoLabel.Object.IsActive, gemInfoLabel.Text) = (info != null, info ?? "");
        gemUpgradePanel.IsActive = info != null || isAny;
    }

    void UpdateButtonVisibility()
    {
        bool isChoosing = rerollCandidate != null, isFree = !isChoosing && !IsOffer && !transferMode;
        SetShown(btnKeepOld, isChoosing);
        SetShown(btnTakeNew, isChoosing);
        SetShown(keepButton, isFree && !isExtended && (IsLootPattern ? !IsInItem : gem.TraitList.Count > 0));
        keepButton.Text = IsLootPattern ? "Keep" : "Remove Trait";
        SetShown(deleteButton, isFree && (!IsInItem || !IsLootPattern && !gem.IsDefault));
        deleteButton.Text = IsInItem ? "Remove Gem" : "Dust";
        SetShown(ButtonMain, IsOffer || transferMode ? selectedItem != null : !isChoosing && !IsInItem);
        ButtonMain.Interactable = !isExtended || selectedItem != null;
        ButtonMain.Text = transferMode ? "Move Upgrades" : !isExtended ? "Apply to an item"
            : IsOffer && !item.isTrait ? "Buy & Apply" : "Apply";
    }

    static void SetShown(Button button, bool shown) => button.Object.IsActive = shown;

    [Bindable]
    public void ToggleShowMax()
    {
        showMax = !showMax;
        Refresh();
    }

    [Bindable]
    public void HelpClicked()
    {
        helpOpen = !helpOpen;
        UpdateGemControls();
        if (!helpOpen) return;
        Layout.Now((UiRect)mainScroll.Transform);
        mainScroll.Position = mainScroll.Position with { Y = 0 };
    }

    /// <summary>Shows the new stats of a reroll, for the player to choose.</summary>
    public void ShowRerollCandidate(int charItemID, long charPatternID, Pattern candidate)
    {
        if (!(IsLoose && charPatternID == item.ID || IsInItem && charItemID == item.ID)) return;
        (rerollCandidate, showMax) = (candidate, false);
        if (isExtended) Shrink();
        SetUpgradeScreen(false);
        Refresh();
        LeadIn();
    }

    /// <summary>Shows the prices again after a new discount.</summary>
    public void RefreshGemCosts()
    {
        UpdateGemControls();
        if (upgradeScreen.Object.IsActive) upgradeScreen.Fill(gem);
    }

    public void CloseIfShowing(int charPatternID)
    {
        if (!IsOffer && !IsInItem && item.ID == charPatternID) closeClick();
    }

    void SetUpgradeScreen(bool open)
    {
        (upgradeScreen.Object.IsActive, gemPage.IsActive) = (open, !open);
        if (open) upgradeScreen.Fill(gem);
        LeadIn();
    }

    /// <summary>Goes back from the upgrade to the gem, and closes the window from there.</summary>
    [Bindable]
    public void CloseClicked()
    {
        if (upgradeScreen.Object.IsActive) SetUpgradeScreen(false);
        else if (rerollCandidate == null) GameWindows.Close(Object);
        else UIConfirmation.Ask("Reroll Gem", $"Keep the old stats of {gem.DisplayName}? The new ones, which you have paid for, are lost.",
            "Keep Old", () => GameWindows.Close(Object), "Back");
    }

    public override void closeClick()
    {
        if (Instance == this) Instance = null;     // an answer may come before the end of the frame
        base.closeClick();
    }

    /// <summary>Lets a controller begin with the most important button.</summary>
    void LeadIn()
    {
        if (!GameInput.LeadsWindows) return;
        nav.SetButtons(isExtended ? [ButtonMain] : allButtons, true);
        var first = upgradeScreen.Object.IsActive ? upgradeScreen.btnUpgradeConfirm : ButtonMain;
        nav.SelectButtonOf(first.Object);
    }
}
