/*
 * Maps the name of each request from a client to the method that plays it. Play is the way in: it
 * looks up the command and calls the handler with the world, the hero and the request. Names
 * without a handler end in the log and the client gets no answer. Adding a request means writing a
 * method with the Handler signature and giving it an entry in the table.
 */
namespace Everglow.PracticeServer.Play;

/// <summary>Every request of the protocol by name, and who plays it.</summary>
static class Requests
{
    /// <summary>
    /// The one shape that all handlers share, which lets the table hold plain method names. A
    /// handler returns nothing; if it has an answer, it sends it through the hero or the area
    /// itself.
    /// </summary>
    delegate void Handler(GameWorld world, Hero hero, Request request);

    /// <summary>
    /// Names are compared exactly, so "getdrop" would not find "getDrop". Several names may lead to
    /// one handler, as "getDrop" and "getDrops" do. The entries are set by index, so writing a name
    /// twice raises no error: the later line quietly replaces the earlier one. Names given to
    /// Ignore are accepted without any effect or log line.
    /// </summary>
    static readonly Dictionary<string, Handler> played = new()
    {
        ["Login"] = Ignore, ["LoadUser"] = Arrival.SendAgain, ["firstJoin"] = Arrival.FirstJoin,
        ["mv"] = Walking.Move, ["stopWalk"] = Walking.Stop, ["moveToCell"] = Walking.ToCell, ["MoveOK"] = Walking.Settle, ["tfer"] = Walking.ToArea,
        ["GoToPlayer"] = Walking.ToPlayer, ["si"] = Walking.Summon, ["sa"] = Walking.AcceptSummon, ["sd"] = Walking.DeclineSummon,
        ["house"] = Houses.Visit, ["housesave"] = Houses.Save, ["machineInteract"] = QuestPlay.UseMachine, ["mvtgt"] = Fights.MoveTargets,

        ["message"] = Talking.Say, ["emotea"] = Talking.Emote, ["cmd"] = Commands.Run,
        ["savePrefs"] = Profile.SaveWish, ["savePortrait"] = Profile.SavePortrait, ["getPlayerTitles"] = Profile.Titles,
        ["savePlayerTitle"] = Profile.SaveTitle,
        ["changeColor"] = Profile.ChangeLook, ["genderSwap"] = Profile.SwapGender, ["getClassSkills"] = Profile.ClassSkills,
        ["inspectPlayer"] = Profile.Inspect,

        ["getApop"] = QuestPlay.GetDialogs, ["openApopQO"] = QuestPlay.OpenDialog, ["getDialog"] = QuestPlay.GetScene,
        ["watchCutscene"] = QuestPlay.SceneWatched,
        ["getQuests"] = QuestPlay.GetQuests, ["acceptQuest"] = QuestPlay.Accept, ["tryQuestComplete"] = QuestPlay.TurnIn, ["qabandon"] = QuestPlay.Abandon,
        ["trackQuest"] = QuestPlay.Track, ["qobjective"] = QuestPlay.FinishObjective, ["resetsaga"] = QuestPlay.ResetSaga,
        ["clearquest"] = QuestPlay.Clear,
        ["cqstatus"] = QuestPlay.Clear,

        ["loadShop"] = Shops.Open, ["loadHairShop"] = Shops.OpenMirror, ["buyItem"] = Shops.Buy, ["sellItem"] = Shops.Sell,
        ["loadBank"] = Bank.Open, ["bankToInv"] = Bank.Take, ["bankFromInv"] = Bank.Put, ["bankSwapInv"] = Bank.Swap,
        ["equipItem"] = Things.Equip, ["unequipItem"] = Things.Unequip, ["equipBest"] = Things.EquipBest, ["removeItem"] = Things.Remove,
        ["itemQuery"] = Things.Query, ["getItemSponsors"] = Things.Sponsors, ["getDrop"] = Things.TakeLoot, ["getDrops"] = Things.TakeLoot,
        ["discardDrop"] = Things.DropLoot, ["bulkOperation"] = Things.AllLoot, ["setSpellstoneQuickslot"] = Things.SetQuickSlot,

        ["buyGem"] = GemWork.Buy, ["equipPattern"] = GemWork.Apply, ["itemdefaultpattern"] = GemWork.TakeOut, ["upgradePattern"] = GemWork.Upgrade,
        ["transferPatternUpgrade"] = GemWork.Transfer, ["rerollPattern"] = GemWork.Reroll, ["rerollPatternChoice"] = GemWork.ChooseRoll,
        ["dustPattern"] = GemWork.Dust,
        ["applyTrait"] = GemWork.AddTrait, ["removeTrait"] = GemWork.RemoveTrait,

        ["gar"] = Fights.Use, ["gai"] = Fights.Answer, ["gas"] = Fights.Stream, ["pmah"] = Fights.Zone, ["startCharge"] = Walking.Rush,
        ["cancelCharge"] = Fights.GiveUp,
        ["gimp"] = Ignore, ["gmai"] = MonsterAttacks.Answer, ["gmah"] = MonsterAttacks.Report, ["tKill"] = Fights.StaffKill,
        ["useSpellstone"] = Fights.UseSpellstone,
        ["resPlayerTimed"] = Fights.Revive, ["pickupCollect"] = Fights.Collect, ["getMonDrops"] = Monsters.Drops, ["spawnMob"] = Monsters.Spawn,
        ["spawnMapMob"] = Monsters.Spawn,

        ["pi"] = Social.InviteToParty, ["pa"] = Social.JoinParty, ["pd"] = Social.DeclineParty, ["pl"] = Social.QuitParty, ["pk"] = Social.KickFromParty,
        ["pp"] = Social.PromoteInParty, ["requestFriend"] = Social.AskFriend, ["addFriend"] = Social.AcceptFriend, ["declineFriend"] = Ignore,
        ["deleteFriend"] = Social.DropFriend, ["gc"] = Guilds.Found, ["gi"] = Guilds.Invite, ["gia"] = Guilds.Accept, ["gid"] = Guilds.Decline,
        ["gp"] = Guilds.Promote,
        ["gd"] = Guilds.Demote, ["gk"] = Guilds.Kick, ["gmotd"] = Guilds.SetMessage, ["getTasks"] = Tasks.Send, ["claimTask"] = Tasks.Claim,
        ["generateStatue"] = Gifts.MakeStatue, ["getRandomStatues"] = Gifts.PickStatues, ["getDailyRewards"] = Gifts.ShowPresents,
        ["claimDailyReward"] = Gifts.ClaimPresent,

        ["GetMapSpawns"] = StaffWork.Pads, ["SavePad"] = StaffWork.SavePad, ["AddNewPad"] = StaffWork.AddPad, ["AddMon"] = StaffWork.AddMonster,
        ["monDelete"] = StaffWork.RemovePad,
        ["padDelete"] = StaffWork.RemovePad, ["reloadmap"] = StaffWork.ReloadMap, ["clearapop"] = StaffWork.ClearDialogs,
        ["clearitem"] = StaffWork.ClearItems,
        ["getMonBranch"] = StaffWork.Branch, ["hitboxes"] = StaffWork.HitAreas, ["hate"] = StaffWork.Hate,

        ["sfInit"] = Forge.Open, ["sfNew"] = Forge.New, ["sfNewLib"] = Forge.NewInLibrary, ["sfSave"] = Forge.Save, ["sfEdit"] = Forge.Edit,
        ["sfClone"] = Forge.Clone,
        ["sfLink"] = Forge.Link, ["sfDel"] = Forge.Remove
    };

    /// <summary>
    /// Names that are recognised but have no handler. They change only the wording of the log line
    /// in Play. When one gets a handler it belongs in the table above, which is asked first, so a
    /// name left here as well would do no harm but mislead the reader.
    /// </summary>
    static readonly HashSet<string> known =
    [
        "SaveCustom", "mapCapture", "getEquip", "getCutscene", "killmap", "equipEnh", "removeEnh", "getenhloot", "dustenhloot"
    ];

    /// <summary>The requests that the world answers.</summary>
    public static IEnumerable<string> Played => played.Keys;

    /// <summary>
    /// Nothing but the name is checked here. Rights, the number of words and their ranges are
    /// matters for the handler, as QuestPlay.Clear does by testing IsStaff first. An exception from
    /// a handler is not caught and goes on to the caller of Play.
    /// </summary>
    public static void Play(GameWorld world, Hero hero, Request request)
    {
        // Both kinds of unplayed request go through Log.Once with the name in the text, so each
        // different name makes a different message.
        if (played.TryGetValue(request.Cmd, out var handler)) handler(world, hero, request);
        else world.Log.Once(known.Contains(request.Cmd) ? $"The practice world does not play '{request.Cmd}' yet."
            : $"Nobody knows the request '{request.Cmd}'.");
    }

    // The client tells these for the server's records; the practice world keeps none.
    static void Ignore(GameWorld world, Hero hero, Request request) { }
}
