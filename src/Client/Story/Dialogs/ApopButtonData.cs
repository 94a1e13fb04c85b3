using System.ComponentModel;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Story;

public enum ApopButtonActions
{
    Next, Prev, Goto, CloseApop, ItemShop, HairShop, EnhanceShop, ShowQuests, ShowFrontMovie, Join, Nothing, MoveTo, ApopList, Link,
    MapPanel, MapScreen, OpenApop, OpenCutscene, qreset, chat, OpenCinematic, MoveCell, Reset, ClosePanel, OpenHouseInventory,
    StatueGenerate, OpenBank, LoadApop,
}

/// <summary>How a button looks whose requirements are not met.</summary>
public enum RequirementLockType { Lock, Hide, Gray }

/// <summary>An answer that the player can give.</summary>
public sealed class ApopButtonData : ApopElementData
{
    public ApopButtonActions action;
    public string? label;
    public string? subtitle;
    /// <summary>What the action is about: a shop, a dialog, a cutscene.</summary>
    public int intMin;
    public int intMax;
    public string? strData;
    public string? link;
    /// <summary>Quests, or panels of the dialog.</summary>
    public List<int>? targets;
    [DefaultValue("none")] public string iconOverride = "none";
    public RequirementLockType lockedMode;
    public string? lockedMsg;
    public string? lockedIcon;
    public string? lockedLabel;
    public string? sfxString;
    [DefaultValue(-1)] public int musicID = -1;
    /// <summary>Whether only staff sees it.</summary>
    public bool staffed;

    readonly HashSet<int> missing = [];

    public override bool IsAvailable(int npcID) =>
        (action != ApopButtonActions.ShowQuests || GetAvailableQuests(npcID).Count > 0) && base.IsAvailable(npcID);

    /// <summary>The quests that the NPC gives to this player, or takes back from him, now.</summary>
    public List<Quest> GetAvailableQuests(int npcID)
    {
        var offered = new List<Quest>();
        foreach (int id in targets ?? [])
        {
            if (Quest.Get(id) is not { } quest) Miss(id, npcID);
            else if (quest.NPCID == npcID && (quest.IsAccepted || quest.isQuestAvailable())
                || quest.TurnInNPCID == npcID && quest.IsAccepted && quest.IsReadyForTurnin())
                offered.Add(quest);
        }
        return offered;
    }

    void Miss(int quest, int npcID)
    {
        if (!StoryOfArea.IsLoaded || !missing.Add(quest)) return;
        string text = $"ApopButtonData.GetAvailableQuests: Quest.Get({quest}) returned null (apop button ID {ID}, npcID {npcID})";
        Log.Error(text);
        ChatLines.Add($"<color=red>{text}</color>");
    }

    /// <summary>Does what needs no open dialog.</summary>
    public void Execute(Monster? npc)
    {
        switch (action)
        {
            case ApopButtonActions.ItemShop: PendingRequests.Send(new RequestLoadShop(intMin, intMax)); break;
            case ApopButtonActions.HairShop: PendingRequests.Send(new RequestLoadHairShop(intMin.ToString())); break;
            case ApopButtonActions.EnhanceShop: PendingRequests.Send(new RequestLoadShop(intMin)); break;
            case ApopButtonActions.ShowQuests:
                UIQuests.ShowQuestUI([.. GetAvailableQuests(npc?.ID ?? 0).Select(static quest => quest.QuestID)], npc);
                break;
            case ApopButtonActions.chat: UIChat.sendCommand(strData); break;
            default: Log.Info($"APOP: Not Implemented yet: {action}"); break;
        }
    }
}
