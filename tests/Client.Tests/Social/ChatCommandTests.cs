using Everglow.Core;
using Everglow.Entities;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;

namespace Everglow.Client.Tests.Social;

/// <summary>What each chat command sends to the server, or answers.</summary>
public sealed class ChatCommandTests
{
    const string Refused = "Admin: You can not use that command.";

    static readonly (string Line, string Told)[] players =
    [
        ("hello  there [aside]", "message [hello there,zone]"),
        ("日本語 [aside]", "warning: Nobody here could read that."),
        ("/s hello", "message [hello,zone]"),
        ("/partyinvite Old Oak", "pi [Old Oak]"),
        ("/pl", "pl []"),
        ("/pk \"Old Oak\"", "pk [old oak]"),
        ("/ppromote Wren", "pp [wren]"),
        ("/gc The Lamp", "gc [The Lamp]"),
        ("/gc", ""),
        ("/gi \"Old Oak\" now", "gi [old oak]"),
        ("/fi Old Oak", "requestFriend [old oak]"),
        ("/fd Wren", "warning: wren is not on your friends list."),
        ("/ignore ROWAN", "warning: You can not ignore yourself."),
        ("/ignore \"Old Oak\"", "server: Ignored player: old oak"),
        ("/ignore old oak", "warning: old oak is already on your ignore list."),
        ("/ignorelist", "server: Ignored players (1): old oak"),
        ("/unignore Old Oak", "server: Unignored player: old oak"),
        ("/unignore Old Oak", "warning: old oak is not on your ignore list."),
        ("/ignorelist", "server: Your ignore list is empty."),
        ("/report ", "warning: Missing player.  Usage: /report player..."),
        ("/goto Wren", "GoToPlayer [wren]"),
        ("/summon Wren", "si [wren]"),
        ("/house visit Wren", "house [visit,Wren]"),
        ("/help", "cmd [help]"),
        ("/join house", "warning: Use /house to visit houses."),
        ("/join mumblewood 2", "tfer [rowan,mumblewood,2,Enter,Spawn]"),
        ("/cell Square", ""),
        ("/nchar", ""),
        ("/iap", ""),
        ("/charedit", Refused),
        ("/screenshot", ""),
        ("/qabandon 7", "qabandon [7]"),
        ("/qabandon seven", "warning: 'seven' is not valid for <questID> - expected a whole number."),
        ("/questinfo", "warning: Please track a quest to see Quest Info."),
        ("/sagainfo", "warning: No Saga for current quest."),
        ("/sagarestart 3", "server: Resetting saga: 3; resetsaga [3]"),
        ("/die", "tKill [p:7]"),
        ("/music 12.5", "warning: '12.5' is not valid for <trackID> - expected a whole number."),
        ("/stopmusic", ""),
        ("/lang DE", "server: Set Game Language to de"),
        ("/setemote 6 dance", "warning: Usage: /setemote <1-5> <emote>   e.g. /setemote 2 dance"),
        ("/setemote 2 fly", "warning: There is no emote called /fly."),
        ("/setemote 2 dance", "server: Custom Emote 2 is now /dance (F2)"),
        ("/mondrops", "server: Target a monster first."),
        ("/hairshop 2", Refused),
        ("/getitemsponsors 4", Refused),
        ("/getplayertitles", Refused),
        ("/saveplayertitle Lamp Keeper", Refused),
        ("/dance", "emotea [Em_Dance]"),
        ("/Fly high", "warning: Unknown command: /fly. Type /help to see available commands."),
        ("/bank", "warning: Unknown command: /bank. Type /help to see available commands."),
        ("/shop 1", "warning: Unknown command: /shop. Type /help to see available commands."),
        ("/cls", ""),
        ("/logout", ""),
    ];

    // The player's target is the monster 4, number 9 of the map.
    static readonly (string Line, string Told)[] staff =
    [
        ("/level up", "cmd [level,up]"),
        ("/hairshop 2", "loadHairShop [2]"),
        ("/getitemsponsors 4", "getItemSponsors [4]"),
        ("/getplayertitles", "getPlayerTitles []"),
        ("/saveplayertitle Lamp Keeper", "savePlayerTitle [Lamp Keeper]"),
        ("/mondropinfo", "getMonDrops [4]"),
        ("/qaccept 5", "acceptQuest [5]; server: Accepting Quest : 5 : Lamps"),
        ("/qreset 5", "cmd [qreset,5]; server: Resetting Quest Chain starting at : 5 : Lamps"),
        ("/qreset", "cmd [qreset,6]; server: Resetting Quest Chain starting at : 6 : Oil"),
        ("/qaccept", "acceptQuest [6]; server: Accepting Quest : 6 : Oil"),
        ("/objective", "qobjective [6]"),
        ("/questinfo", "getQuests [5,6,7]; server: Quest Info:\n    Quest ID: 6\n    Quest Name: Oil ID: 6\n    Quest Saga ID: "
            + "2\n    Quest Saga Name: Light"
            + "\n    First(5)\n    Next (Waiting for Data)\n    Previous (5)"),
        ("/sagainfo", "server: Saga Info:\n    Saga Name: Light; server:     Quest 1: ID: 5 Lamps; server:     Quest 2: ID: 6 Oil; "
            + "server:     Quest 3: ID: 7 Waiting for data...; getQuests [5,6,7]"),
        ("/kill", "tKill [m:9]"),
        ("/dialog 1", "getDialog [1]"),
        ("/cutscene 2", "getDialog [2]"),
        ("/dev", ""), ("/devmode", ""), ("/devon", ""), ("/devoff", ""), ("/togglepads", ""), ("/noclip", ""), ("/clip", ""),
        ("/hitboxes", ""),
        ("/scan", "Admin: Sorry, you are not targeting a valid player"),
        ("/testreport", ""),
        ("/cells", "server: All map cells:\n"),
        ("/mapinfo", ""),
        ("/info", $"server: Info:\n    Game Version: {Main.Version}\n    Platform: {Platform.Name}"),
        ("/bank", "loadBank []"),
        ("/shop 3", "server: Opening Shop ID#3.; loadShop [3]"),
        ("/shop abc", "warning: 'abc' is not valid for <shopID> - expected a whole number."),
        ("/shop 99999999999", "warning: '99999999999' is not a whole number."),
        ("/anim Em_Dance", ""),
        ("/completetask x", "warning: 'x' is not valid for <taskID> - expected a whole number."),
        ("/dailies", "getTasks []"),
        ("/completetask 3", "warning: No task with id 3. Tasks only exist while /dailies is open."),
        ("/clearcache", ""),
        ("/npcedit 2", "cmd [npcedit,2,m:9]"),
        ("/loot 3 2", "cmd [loot,3,2]"),
        ("/clear", ""),
        ("/clear quests 12 13", "clearquest [12,13]"),
        ("/clear quest abc", "warning: Incorrect parameters"),
        ("/clear Item 4", ""),
        ("/clear item 4", "clearitem [4]"),
        ("/clear apop 4", "clearapop [4]"),
        ("/deleteapop", "cmd [deleteapop,4,9]"),
        ("/timescale 1000", "warning: Time can not run 1000 times as fast."),
        ("/timescale -1", ""),
        ("/heal", "cmd [heal,m:9]"),
        ("/roll 20", "cmd [roll,20]"),
        ("/dice", "cmd [roll]"),
        ("/dbgold 7 x", "cmd [dbgold,4,9,1,7,x]"),
        ("/dlogin marla", "server: DLogin Set"),
        ("/dpass lamp", "server: DPass Set"),
        ("/barber", ""),                        // takes the chat
    ];

    [Fact]
    public void Commands_for_players_send_their_request()
    {
        using var room = new ChatRoom();
        Check(room, players, [.. ChatCommandCatalog.Commands.Values.Select(spec => spec.Name)]);
    }

    [Fact]
    public void Commands_for_staff_send_their_request()
    {
        using var room = new ChatRoom(100);
        ChatCommandCatalog.AddServerCommands([new() { name = "dbgold", prms = [null!, new() { name = "amount" }] }]);
        Quest followed = new()
        {
            QuestID = 6,
            Name = "Oil",
            prevQuest = 5,
            StorylineID = 2,
            storylineData = new() { Name = "Light", FirstQuestID = 5, QuestIDs = [5, 6, 7] },
        };
        Quests.Add([new() { QuestID = 5, Name = "Lamps" }, followed]);
        PlayerQuestData.Mine.ConfirmedQuestAccept(followed);
        UIQuestTracker.CurrentQuest = followed;
        room.Told();
        Entity.mainPlayer!.target = new Monster(9, new() { MonID = 4, intState = 1 }, true);
        Check(room, staff, [.. ChatCommandCatalog.Commands.Values.Where(spec => spec.Category == "Staff").Select(spec => spec.Name)]);
    }

    [Fact]
    public void A_report_needs_a_reason()
    {
        using var room = new ChatRoom();
        room.Say("/report Old Oak");
        var popup = GameWindows.Find<UIReportPlayerPopup>()!;
        popup.reasonInput.Text = "  ";
        popup.Submit();
        Assert.Equal("", room.Told());
        popup.SelectCategory(2);
        popup.reasonInput.Text = " He sold me\nthe lamp. ";
        popup.Submit();
        Assert.Equal("cmd [report,Old Oak,2,He sold me\nthe lamp.]", room.Told());
        Assert.Null(GameWindows.Find<UIReportPlayerPopup>());
    }

    [Fact]
    public void A_report_that_something_closes_keeps_its_words_until_it_is_cancelled()
    {
        using var room = new ChatRoom();
        string Reopen(string name)
        {
            GameWindows.Close<UIReportPlayerPopup>();
            room.Frames(1);
            UIReportPlayerPopup.OpenReportPanel(name);
            return GameWindows.Find<UIReportPlayerPopup>()!.reasonInput.Text;
        }
        Reopen("Old Oak");
        GameWindows.Find<UIReportPlayerPopup>()!.reasonInput.Text = "He sold me";
        Assert.Equal("He sold me", Reopen("Old Oak"));
        GameWindows.Find<UIReportPlayerPopup>()!.Cancel();
        Assert.Equal("", Reopen("Old Oak"));
        GameWindows.Find<UIReportPlayerPopup>()!.reasonInput.Text = "He sold me";
        Assert.Equal("", Reopen("Wren"));
        GameWindows.Close<UIReportPlayerPopup>();
    }

    static void Check(ChatRoom room, (string Line, string Told)[] table, HashSet<string> all)
    {
        var wrong = new List<string>();
        foreach (var (line, wanted) in table)
        {
            room.Field.Text = "";               // a refused line is still there
            string told = room.Say(line);
            GameWindows.Close<UIReportPlayerPopup>();
            Cutscenes.End();                    // or it would be asked for again
            room.Frames(1);
            if (told != wanted) wrong.Add($"{line} -> {told} instead of {wanted}");
            if (line.StartsWith('/') && ChatCommandCatalog.Commands.TryGetValue(line[1..].Split(' ')[0], out var spec))
                all.Remove(spec.Name);
        }
        Assert.Empty(wrong);
        all.ExceptWith(["whisper", "party", "guild", "r"]);         // channels have tests of their own
        all.IntersectWith(UIChatActions.Handlers.Keys);             // the server runs all others
        Assert.Empty(all);
    }
}
