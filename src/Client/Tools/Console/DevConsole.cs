using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Items;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;

namespace Everglow.Tools;

/// <summary>Shortcuts for staff: quests, shops and windows by number, and enhancements of what they wear.</summary>
[Window("UI/DevConsole", Access = Access.Staff)]
public sealed class DevConsole : UIWindow
{
    const int MostQuests = 1000, NoticeTime = 3;

    /// <summary>Numbers to type: the first and last quest, a shop, and the amount of an enhancement.</summary>
    [Required] public TextInput questIDL = null!, questIDH = null!, shopID = null!, enhQty = null!;
    [Required] public ComboBox ddlEnhType = null!, ddlEquipSpot = null!;

    /// <summary>What can be enhanced, in the order of its list.</summary>
    static readonly EquipSpots[] spots = [EquipSpots.Head, EquipSpots.Weapon, EquipSpots.Back, EquipSpots.Class];

    /// <summary>What it opens takes its place, and it comes back with its numbers.</summary>
    public override bool KeepsWork => true;

    [ChatCommand("dev", Access = Access.Staff, Refusal = "")]
    static void HandleDev()
    {
        UIChat.CallMobileChat();
        GameWindows.Open<DevConsole>();
    }

    /// <summary>The number in a field, or null without one.</summary>
    static int? Number(TextInput field) => Util.IsInt(field.Text) ? int.Parse(field.Text) : null;

    [Bindable]
    public void QuestClicked()
    {
        if (Number(questIDL) is not { } first) return;
        int last = Number(questIDH) ?? first;
        int count = Math.Abs(last - first) + 1;
        if (count > MostQuests) UINotify.ShowError($"At most {MostQuests} quests.", NoticeTime);
        else UIQuests.ShowQuestUI([.. Enumerable.Range(Math.Min(first, last), count)], null);
    }

    [Bindable]
    public void shopClicked()
    {
        if (Number(shopID) is not { } shop) return;
        PendingRequests.Send(new RequestLoadShop(shop));
        Hide();
    }

    [Bindable]
    public void EnhClicked()
    {
        var kind = (RequestEquipEnh.enhType)ddlEnhType.Value;
        if (Number(enhQty) is { } amount) Tellum.Instance?.sendRequest(new RequestEquipEnh(kind, (int)spots[ddlEquipSpot.Value], amount));
    }

    [Bindable]
    public void clearCache()
    {
        if (ClearCache.Clear()) UINotify.ShowSuccess("Cache Cleared Successfully", NoticeTime);
        else UINotify.ShowError("Error Clearing Cache", NoticeTime);
    }

    [Bindable] public void inventoryClicked() => UIMiniMenu.Instance?.OpenInventory();
    [Bindable] public void skillForge() => UIMiniMenu.Instance?.ToggleSkillForge();

    [Bindable]
    public void mapEditor()
    {
        GameWindows.Close(Object);
        GameWindows.Open<MapEditor>();
    }
}
