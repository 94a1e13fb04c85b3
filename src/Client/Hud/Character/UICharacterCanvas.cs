using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Items;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Hud;

/// <summary>The character sheet: the player's own, or that of somebody whom he inspects.</summary>
[Window("UI/Character")]
public sealed partial class UICharacterCanvas : UIWindow
{
    [Required] public TextLabel text_playerName = null!, text_level = null!, text_class = null!, text_power = null!;
    /// <summary>In the order of <see cref="Stats.Primary"/>.</summary>
    [Required] public StatLine[] stats = [];
    [Required] public WornLine container_sword = null!, container_helm = null!, container_armor = null!, container_cape = null!;
    [Required] public UIDisplayHero figure = null!;
    /// <summary>The right page, in whose place titles and numbers are shown.</summary>
    [Required] public SceneObject page = null!, titlesUI = null!;
    [Required] public UICharacterStats numbers = null!;
    [Required] public UIGamepadNav nav = null!;
    [Required] public Button titleButton = null!;
    [Required] public TextLabel TitleDisplayOnPanel = null!;
    /// <summary>Only on the player's own sheet.</summary>
    public SceneObject[] ownParts = [];

    /// <summary>Whose sheet it is.</summary>
    [CodeOnly] public Player? myPlayer { get; private set; }
    /// <summary>What that player wears.</summary>
    [CodeOnly] public Inventory? playerInventory { get; private set; }

    bool IsOwn => myPlayer is { isMainPlayer: true };

    protected override void OnEnabled()
    {
        base.OnEnabled();
        wanted = null;                          // an answer that is still to come must not replace this sheet
        Hear(ResponseSavePlayerTitle.Saved, RefreshTitleDisplay);
        Hear(Player.Dressed, LookAgain);
        Tellum.Instance?.sendRequest(new RequestGetPlayerTitles());
        UIGamepadNav.SetFocus(nav);
        if (Entity.mainPlayer is { } player) Show(player, Entity.myPlayerData.playerInventory);
    }

    void Show(Player player, Inventory worn)
    {
        myPlayer?.OnStatsUpdated.Remove(Tab_ShowOverview);
        (myPlayer, playerInventory) = (player, worn);
        player.OnStatsUpdated.Add(Tab_ShowOverview);
        Tab_ShowOverview();
    }

    protected override void OnStart()
    {
        base.OnStart();
        nav.LeadTo(titleButton.Object);
        if (myPlayer != null) figure.Show(myPlayer);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        myPlayer?.OnStatsUpdated.Remove(Tab_ShowOverview);
    }

    void Tab_ShowOverview()
    {
        if (myPlayer is not { } player || playerInventory is not { } worn) return;
        RefreshTitleDisplay();
        foreach (var part in ownParts) part.IsActive = IsOwn;
        text_playerName.Text = Util.PlainName(NameOf(player));
        text_level.Text = player.Level.ToString();
        text_class.Text = worn.Class?.Name ?? player.className ?? "";
        var values = (player.Stats.sta ?? new()).Primary(player.Level);
        text_power.Text = values.Sum(static stat => stat.Value).ToString("N0");
        for (int i = 0; i < stats.Length; i++) stats[i].Show(values[i].Value, values[i].Max);
        container_sword.Show(worn.getItem(EquipSpots.Weapon));
        container_helm.Show(worn.getItem(EquipSpots.Head));
        container_armor.Show(worn.getItem(EquipSpots.Armor));
        container_cape.Show(worn.getItem(EquipSpots.Back));
        numbers.Show(player);
    }

    /// <summary>Names typed without any capital letter get one.</summary>
    static string NameOf(Player player) =>
        player.ShownName is var name && name == name.ToLowerInvariant() ? Util.UppercaseFirst(name) : name;

    [Bindable]
    public void Button_EquipBest()
    {
        Tellum.Instance?.sendRequest(new RequestEquipBest());
        UIMiniMenu.Instance?.OpenInventory();
    }

    /// <summary>Raised when the player wants to take a picture of his hero.</summary>
    public static Signal PhotoWanted { get; } = new();

    [Bindable] public void OpenScreenshotMode() => PhotoWanted.Raise();
    [Bindable] public void OpenFriends() => UIWindowManager.instance?.ShowFriendList(FriendListUI.Mode.Friends);
    [Bindable] public void OpenGuild() => UIWindowManager.instance?.ShowFriendList(FriendListUI.Mode.Guild);
    [Bindable] public void OpenHero() => UIWindowManager.instance?.ShowHero();

    void RefreshTitleDisplay() => TitleDisplayOnPanel.Text = TitleList.Words(PlayerNames.ShownTitle(myPlayer?.Title));

    /// <summary>Shows the titles in place of the page, or the page again.</summary>
    [Bindable]
    public void ToggleTitles()
    {
        if (IsOwn) Turn(titlesUI);
    }

    /// <summary>Shows all stats in place of the page, or the page again.</summary>
    [Bindable] public void ToggleNumbers() => Turn(numbers.Object);

    void Turn(SceneObject to)
    {
        var next = to.IsActive ? page : to;
        foreach (var one in (SceneObject[])[page, titlesUI, numbers.Object]) one.IsActive = one == next;
        nav.LeadTo(next);
    }
}
