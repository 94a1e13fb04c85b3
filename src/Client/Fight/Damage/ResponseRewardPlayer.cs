/*
 * Books a reward for the player and shows it. Execute first drops a repeated message, then finds
 * the place, books experience, gold and class points, advances quests and changes the bag. Money
 * and items are in the books at once, but the popups wait for a monster that is not yet dead:
 * ShowDeferredPopups is then left with it as a callback, and reads the place stored in this
 * object.
 */
using System.ComponentModel;
using System.Numerics;
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Fight;

public sealed class ResponseRewardPlayer : Response
{
    public Exp? Exp;
    public int ExpTotal;
    public Exp? CP;
    [DefaultValue(-1)] public int classID = -1;
    public string? typ;
    public int monID;
    public int monMapID;
    public int factionID;
    public Gold? Gold;
    public InventoryItem[]? items;
    public List<InventoryItem>? autoDiscarded;
    public List<QuestObj>? questObjectives;
    public bool showDropWindow;
    [DefaultValue(true)] public bool showGold = true;

    /// <summary>Nobody earns the same money again so soon: it is the same reward, told twice.</summary>
    const float Echo = 0.3f;

    /// <summary>
    /// The starting time lies one Echo back, so a reward at time 0 is not taken for a repeat.
    /// </summary>
    [PerVisit] static (string Content, float At) last = ("", -Echo);

    Vector3 place;

    public ResponseRewardPlayer() => Cmd = "rewardPlayer";

    public override void Execute()
    {
        if (Entity.myPlayerData.Info is not { } info || Entity.mainPlayer is not { } player || IsEcho()) return;
        Log.Info($"QuestReward: Received rewardPlayer response. Exp: {Exp?.val}, Gold: {Gold?.val}, CP: {CP?.val}");
        var fallen = monMapID >= 0 ? Area.currentArea?.getMonsterByMonMapID(monMapID) : null;
        // The recorded place of death comes first, then where the monster is now, then the player.
        place = fallen?.deathPosition ?? PositionOf(fallen) ?? PositionOf(player) ?? default;
        info.Exp = ExpTotal;
        if (Gold != null)
        {
            info.SetGold(info.Gold + Gold.val);
            if (showGold) CombatLootDrop.SpawnGoldDrop(Gold.val, place);
        }
        if (CP != null)
        {
            info.ClassPoints += CP.val;
            Entity.myPlayerData.playerInventory.AddClassPoints(classID, CP.val);
        }
        PlayerInfo.RaiseMoneyUpdated();
        if (questObjectives is { Count: > 0 }) Advance(questObjectives);
        Loot.Bag.RemoveAll(autoDiscarded);
        Loot.Bag.AddItems(items);
        if (items is { Length: > 0 }) Drop(items);
        if (fallen is { currentState: not Entity.State.Dead }) fallen.rewardPlayer = ShowDeferredPopups;
        else ShowDeferredPopups();
    }

    /// <summary>
    /// Compares the content with that of the message before. A reward without gold is never an echo
    /// and leaves the memory as it was.
    /// </summary>
    bool IsEcho()
    {
        if (Gold == null) return false;
        var (before, now) = (last, Host.Current.Clock.Unscaled);
        // Stored even for an echo, so each repeat extends the span: equal messages at 0, 0.2 and
        // 0.4 s count once.
        last = ($"{ExpTotal} {Exp?.val} {Gold.val} {CP?.val} {monMapID} "
            + string.Join(' ', items?.Select(static item => item.LootID) ?? []) + " "
            + string.Join(' ', questObjectives?.Select(static objective => (objective.ID, objective.Quantity)) ?? []), now);
        return last.Content == before.Content && now < before.At + Echo;
    }

    static Vector3? PositionOf(Entity? entity) => entity?.eGO.OrNull()?.Transform.WorldPosition;

    /// <summary>
    /// Without the drop window the items are requested from the server right away; otherwise each
    /// appears as a drop at the place.
    /// </summary>
    void Drop(InventoryItem[] items)
    {
        if (!showDropWindow)
        {
            Tellum.Instance?.sendRequest(new RequestGetDrop(items));
            return;
        }
        foreach (var item in items) CombatLootDrop.SpawnLootDrop(item, place);
        CombatLootDrop.PlayDropSound(items);
    }

    /// <summary>Brings the player's quests further, and lets the most important news be heard.</summary>
    static void Advance(List<QuestObj> objectives)
    {
        // Must be taken before the updates, since NewSound is asked of this earlier state
        // afterwards.
        var before = PlayerQuestData.Mine.Remember();
        bool isAny = false;
        foreach (var objective in objectives)
        {
            // Objectives for which no quest comes back are passed over, without notice or sound.
            if (PlayerQuestData.Mine.updateObjective(objective) is not { } quest) continue;
            isAny = true;
            UIQuestTracker.NotifyQuest(quest, objective);
        }
        // One sound at most: the one from NewSound, else the objective sound if any quest moved
        // on.
        if ((before.NewSound ?? (isAny ? "SFX_Quest_Objective" : null)) is { } sound) AudioManager.Play(sound);
    }

    /// <summary>Shows the rewards over the place where the monster died.</summary>
    public void ShowDeferredPopups()
    {
        if (Combat.Instance is not { } driver) return;
        var from = CombatLootHoverInfo.AboveNames(place);
        // Missing or zero amounts give no text, and CreateReward may return null, as during a
        // talk; the reward is booked all the same.
        if (Exp is { val: > 0 }) BattleTextBouncer.CreateReward(from, $"+{Exp.val} XP", driver.popupExp)?.ActivateReward();
        if (Gold is { val: > 0 } && showGold) BattleTextBouncer.CreateReward(from, $"+{Gold.val} G", driver.popupGold)?.ActivateReward();
    }
}

public sealed class Exp
{
    public int val;
    public int bonus;
}

public sealed class Gold
{
    public int val;
    public int bonus;
}
