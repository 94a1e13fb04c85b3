using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>The page of one item: its picture, its gem, and what can be done with it.</summary>
[Window(Plain)]
public sealed partial class ItemPreviewNew : UIWindow
{
    const string Plain = "UI/InventoryPreviewFin", ForTraits = "UI/InventoryPreviewFin_Traits";

    /// <summary>Whose item it is, which decides what its button does.</summary>
    public enum previewMode { ItemPreview, Buy, Sell }

    [Required] public TextLabel itemName = null!, Level = null!, Description = null!, SellbackNumber = null!, ButtonLabel = null!,
        quickslotLabel = null!;
    [Required] public Button btnAction = null!, btnQuickslot = null!, btnEnh = null!;
    [Required] public SceneObject DeleteButtonGO = null!, SellbackLabel = null!;
    [Required] public Image miniRarity = null!;
    [Required] public PreviewSpriteImage pSprite = null!;
    [Required] public GemPanel gemPanel = null!;
    [Required] public SponsorsView sponsors = null!;
    [Required] public WebEditButton _webEdit = null!;
    [Required] public UIGamepadNav nav = null!;
    /// <summary>What is hidden while this client does not have the item's art.</summary>
    public SceneObject[] itemListContents = [];
    /// <summary>The slots that a trait takes in a gem.</summary>
    public SlotDots? traitPanelSlots;
    /// <summary>The largest size of "Get" and "Use".</summary>
    public float shortLabelFontSize = 28;

    Item item = new();
    previewMode pMode;
    bool inLoot;
    Button?[] allButtons = [];
    float buttonLabelSize;

    /// <summary>The page that is open.</summary>
    public static ItemPreviewNew? current { get => field.OrNull(); private set; }

    /// <summary>Opens the page of an item in place of the last one.</summary>
    /// <param name="item">The item.</param>
    /// <param name="mode">Whose it is.</param>
    /// <param name="loot">Whether it still waits in the loot bag.</param>
    public static ItemPreviewNew? Open(Item item, previewMode mode = previewMode.ItemPreview, bool loot = false)
    {
        GameWindows.Close(current?.Object);
        if (Library.Load<Template>(item.isTrait ? ForTraits : Plain) is not { } kind) return null;
        var page = GameWindows.Show(kind, true)?.Get<ItemPreviewNew>();
        page?.setup(item, mode, loot);
        return page;
    }

    protected override void OnCreated() => (allButtons, buttonLabelSize) = (nav.buttons, ButtonLabel.AutoSize.Y);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        current = this;
        var owned = Entity.myPlayerData.playerInventory;
        Hear(owned.RefreshEquips, Refresh);
        Hear(owned.itemUpdated, UpdateEnhancementData);
        Hear(owned.QuickslotChanged, RefreshQuickslotButton);
        Hear(PlayerInfo.MoneyUpdated, Refresh);
        Hear(sponsors.Toggled, ShowSponsors);
        Hear(ResponseTurnIn.RemovedItem, OnRemoveItem);
        Hear(Loot.Bag.LootUpdated, CloseWithoutLoot);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GiveUpPlace();
    }

    /// <summary>A closed window stays until the end of the frame; answers that come until then no longer find it.</summary>
    public override void closeClick()
    {
        GiveUpPlace();
        base.closeClick();
    }

    void GiveUpPlace()
    {
        if (current == this) current = null;
    }

    /// <summary>Fills the page.</summary>
    public void setup(Item shown, previewMode mode, bool loot)
    {
        (item, pMode, inLoot) = (shown, mode, loot);
        (itemName.Text, Level.Text, Description.Text) = (item.Name ?? "", ItemWords.Level(item), ItemWords.Description(item));
        Description.Object.IsActive = Description.Text != "";
        miniRarity.Color = Item.GetItemRarityColor(item);
        SellbackLabel.IsActive = mode != previewMode.ItemPreview;
        SellbackNumber.Text = mode == previewMode.Buy ? ItemWords.Price(item) : ItemWords.Sellback(item, SellValue);
        currency.Show(item);
        traitPanelSlots?.Set(item.Cost, traitPanelSlots.dots.Length);
        pSprite.setup(item);
        bool isConverted = item.getCompatibility() != 0;
        pSprite.ShowNotConverted(!isConverted);
        foreach (var part in itemListContents) part.IsActive = isConverted;
        (_webEdit.AddURL, _webEdit.AddParam) = ("Item/Edit", $"?itemID={item.ID}");
        sponsors.SetupSponsors(item.ID);
        Refresh();
        if (GameInput.LeadsWindows) LeadIn();
        if (mode == previewMode.Buy) Run(LetLook());
    }

    /// <summary>Nothing asks before a purchase, so a second quick press of a key or a controller does not buy yet.</summary>
    IEnumerator<Wait> LetLook()
    {
        nav.suppressSubmit = true;
        yield return Wait.RealSeconds(FreshAnswers.Moment);
        nav.suppressSubmit = false;
    }

    void ShowSponsors()
    {
        Refresh();
        if (GameInput.LeadsWindows) LeadIn();
    }

    /// <summary>Lets a controller begin with the page's button.</summary>
    void LeadIn()
    {
        nav.SetButtons(sponsors.IsShown ? sponsors.Buttons : allButtons, true);
        if (btnAction.Object.IsActive) nav.SelectButtonOf(btnAction.Object);
    }

    /// <summary>Shows what may have changed since the page was opened.</summary>
    void Refresh()
    {
        setButtonLabel();
        DeleteButtonGO.IsActive = !sponsors.IsShown && pMode == previewMode.ItemPreview && IsAtHand && item is not HouseItem;
        DeleteButtonGO.Get<Button>()!.Interactable = !item.isEquipped();
        bool isOffer = item is ShopItem;
        bool isOwn = !sponsors.IsShown && pMode == previewMode.ItemPreview && !isOffer;
        gemPanel.Show(item, isOwn || !sponsors.IsShown && pMode == previewMode.Buy, isOwn);
        btnEnh.Object.IsActive = pMode == previewMode.ItemPreview && IsAtHand;
        RefreshQuickslotButton();
    }

    /// <summary>Whether the player can use it; what lies in the bank can only be looked at.</summary>
    bool IsAtHand => item is InventoryItem { Banked: false };

    void setButtonLabel()
    {
        var offer = pMode == previewMode.Buy && item is ShopItem its ? OfferState.Of(its) : null;
        var (label, isUsable) = pMode switch
        {
            previewMode.Sell => ("Sell", true),
            previewMode.Buy => (offer?.Label ?? "", offer is { IsBlocked: false }),
            _ => OwnLabel,
        };
        btnAction.Object.IsActive = !sponsors.IsShown
            && (pMode == previewMode.Buy ? !ItemWords.IsNotForSale(item) : IsAtHand && item.EquipSpot != EquipSpots.HouseItem);
        // A press on an offer that cannot be bought tells why.
        (btnAction.Interactable, btnAction.IsDimmed) = (isUsable || pMode == previewMode.Buy, !isUsable);
        ButtonLabel.Text = label;
        ButtonLabel.AutoSize = ButtonLabel.AutoSize with { Y = label is "Get" or "Use" ? shortLabelFontSize : buttonLabelSize };
        ApplyShopState(offer);
    }

    (string Label, bool IsUsable) OwnLabel => item switch
    {
        _ when inLoot => ("Keep >", true),
        { ItemType: iType.Spellstone } => ("Use", true),
        _ when item.getCompatibility() == 0 => ("Upvote", true),
        _ when LacksGem(item) => ("Power Up", true),
        _ when item.isEquipped() => ("Unequip", item.EquipSpot is not (EquipSpots.Weapon or EquipSpots.Class or EquipSpots.House)),
        _ => ("Equip", item.EquipSpot != EquipSpots.None),
    };

    static bool LacksGem(Item item) => item.isEnhanceable() && item.ItemPattern == null;

    void RefreshQuickslotButton()
    {
        bool isOn = !sponsors.IsShown && pMode == previewMode.ItemPreview && !inLoot && IsAtHand && item.ItemType == iType.Spellstone;
        btnQuickslot.Object.IsActive = isOn;
        quickslotLabel.Text = IsOnQuickslot ? "Unequip" : "Equip to Quickslot";
    }

    bool IsOnQuickslot => Entity.myPlayerData.playerInventory.QuickslotSpellstoneID == item.ID;

    void UpdateEnhancementData(InventoryItem? changed)
    {
        // Gems have numbers of their own, and what lies in the loot bag is not the player's yet.
        if (changed?.ID == item.ID && !inLoot && item is InventoryItem { ItemType: not iType.Pattern }) item = changed;
        Refresh();
    }

    void OnRemoveItem(TurnInItem removed)
    {
        if (removed.ID == item.ID && pMode != previewMode.Buy && !inLoot) CloseClicked();
    }

    void CloseWithoutLoot()
    {
        if (inLoot && item is InventoryItem found && Loot.Bag.Find(found.ID, found.LootID) == null) CloseClicked();
    }

    [Bindable] public void CloseClicked() => GameWindows.Close(Object);
}
