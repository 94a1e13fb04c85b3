using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Machines;
using Everglow.Scripts;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Machines;

/// <summary>What one can use in the square, with servers that answer late, never, or not as hoped.</summary>
public sealed class MachineAnswerTests : OnBareServer
{
    const string LampQuest =
        """{"Cmd":"questData","questsAccepted":[8],"questsCopmlete":[0],"quests":[{"QuestID":8,"Name":"Lamps","turnin":[{"QOID":81,"QOType":2,"Quantity":5,"Name":"Lamps lit","RefIDs":"lamp-1,lamp-2"}]}]}""";
    const string LetterQuest =
        """{"Cmd":"questData","questsAccepted":[8],"questsCopmlete":[0],"quests":[{"QuestID":8,"Name":"A letter","turnin":[{"QOID":81,"QOType":0,"Quantity":1,"Name":"Letter","RefIDs":"77"}]}]}""";
    const string Counted =
        """{"Cmd":"rewardPlayer","questObjectives":[{"QuestID":8,"ID":81,"Quantity":1,"QOType":2,"RefIds":"lamp-1,lamp-2"}]}""";

    [Fact]
    public void What_a_quest_wants_is_found_again_by_those_who_have_it_no_longer()
    {
        game.Enter();
        server.Send(LetterQuest);
        var chest = Scenes.Find("lamp-1")!.Get<MapMachine>()!;
        server.Answer("machineInteract", """{"Cmd":"addItems","items":[{"ID":77,"Name":"Letter","Quantity":1}]}""");
        foreach (string loss in (string[])["""{"Cmd":"turnIn","items":[{"ID":77,"Qty":1}]}""", """{"Cmd":"InvToBank","invID":77}"""])
        {
            game.Until(() => chest.IsReady, "the chest");
            game.Do(chest.Interact);
            game.Until(() => Entity.myPlayerData.playerInventory.getItemQuantity(77) == 1, "the letter");
            game.Frames(400);
            Assert.True(chest.IsUsed);
            server.Send(loss);
        }
        game.Until(() => chest.IsReady, "another letter");
    }

    [Fact]
    public void A_lamp_that_does_not_count_goes_out_and_one_that_counts_stays_lit()
    {
        game.Enter();
        server.Send(LampQuest);
        var lamp = Scenes.Find("lamp-1")!.Get<MapMachine>()!;
        game.Until(() => lamp.IsReady, "the quest");
        for (int presses = 0; presses < 5; presses++)            // an impatient player
        {
            game.Do(lamp.Press);
            game.Frames(14);
        }
        Assert.False(lamp.IsReady);
        game.Until(() => server.HasHeard("machineInteract"), "the news");
        game.Until(() => lamp.IsReady, "another try");

        server.Answer("machineInteract", Counted);
        game.Do(lamp.Interact);
        game.Frames(400);
        Assert.True(lamp.IsUsed);
        game.Do(() => Area.currentArea!.GoToCell("Fair", "Spawn"));
        game.Until(() => Area.currentArea!.CurrentCell?.Object.Name == "Fair", "the fair");
        game.Do(() => Area.currentArea!.GoToCell("Enter", "Spawn"));
        game.Until(() => lamp.IsRunning, "the way back");
        game.Frames(10);
        Assert.True(lamp.IsUsed);

        // Also after a journey, until the quest is given up.
        server.Send(server.Square);
        game.Until(() => !lamp.IsAlive() && Scenes.Find("lamp-1") != null, "the town again");
        lamp = Scenes.Find("lamp-1")!.Get<MapMachine>()!;
        game.Frames(10);
        Assert.Equal((true, true), (lamp.IsUsed, Scenes.Find("lamp-2")!.Get<MapMachine>()!.IsReady));
        // The server remembers what was lit on other days.
        var other = Scenes.Find("lamp-2")!.Get<MapMachine>()!;
        server.Send("""{"Cmd":"machineInteract","machineID":62}""");
        game.Until(() => other.IsUsed, "the other lamp");
        PlayerQuestData.Refresh();
        game.Frames(10);
        Assert.True(other.IsUsed);
        server.Send("""{"Cmd":"QuestRemove","ID":8}""");
        game.Until(() => !lamp.IsUsed && !other.IsUsed, "the end of the quest");
    }

    [Fact]
    public void A_chest_that_was_emptied_before_this_visit_is_open_for_a_while()
    {
        game.Enter();
        MapMachine chest = null!;
        game.Do(() =>
        {
            var made = new SceneObject("chest", Area.currentArea!.CurrentCell!.Transform) { IsActive = false };
            chest = made.Add<MapMachine>();
            (chest.machineID, chest.Respawn) = (4, new() { minTime = 3, maxTime = 3 });
            made.IsActive = true;
        });
        game.Until(() => chest.IsReady, "the chest");
        server.Send("""{"Cmd":"machineInteract","machineID":4}""");
        game.Until(() => chest.IsUsed, "the news");
        PlayerQuestData.Refresh();
        game.Frames(100);
        Assert.True(chest.IsUsed);
        game.Until(() => chest.IsReady, "its lid");
    }

    [Fact]
    public void Nobody_walks_through_a_chest_whether_it_is_open_or_not()
    {
        game.Enter();
        var at = Entity.mainPlayer!.eGO!.Transform.WorldPosition.AsVector2();
        var chest = Templates.Make("Prefab/Machines/Chest", Area.currentArea!.CurrentCell!.Transform)!.Get<MapMachine>()!;
        chest.Transform.WorldPosition = new(at, 0);
        foreach (string state in (string[])[chest.NotReadyState, chest.ReadyState, chest.UsingState, chest.UsedState])
        {
            game.Do(() => chest.ChangeToState(state));
            Assert.True(Blockers.Cover(at with { Y = at.Y + 0.2f }), state);
        }
    }

    [Fact]
    public void What_can_be_used_again_and_again_waits_for_each_answer()
    {
        game.Enter();
        server.Send(LampQuest);
        var lamp = Scenes.Find("lamp-2")!.Get<MapMachine>()!;
        lamp.Actions.ForEach(static one => one.OneTime = false);
        server.Answer("machineInteract", Counted);
        for (int uses = 1; uses <= 3; uses++)
        {
            game.Until(() => lamp.IsReady, "its turn");
            game.Do(lamp.Interact);
            Assert.False(lamp.IsReady);
            game.Until(() => server.Times("machineInteract") == uses, "the news");
        }
    }

    [Fact]
    public void Who_is_hidden_stays_hidden_when_he_rises_and_who_is_dead_does_not_stand_there_again()
    {
        const string Rises = """{"Cmd":"RespawnMon","monMapID":2,"monID":101}""", Quests = """{"Cmd":"questData","questsCopmlete":[0]}""";
        game.Enter();
        var monster = Area.currentArea!.Monsters[2];
        NPCToggleMachine Toggle(NPCToggleMachine.ToggleType type)
        {
            var made = new SceneObject("toggle", Area.currentArea!.CurrentCell!.Transform) { IsActive = false };
            var toggle = made.Add<NPCToggleMachine>();
            (toggle.NPCMapID, toggle.toggleType) = (2, type);
            game.Do(() => made.IsActive = true);
            return toggle;
        }
        bool IsSeenAfter(params string[] news)
        {
            TellAndWait(news);
            game.Frames(250);                      // the dead fade
            return monster.eGO is { IsActive: true };
        }
        var hides = Toggle(NPCToggleMachine.ToggleType.HIDE);
        Assert.False(IsSeenAfter("""{"Cmd":"entityDeath","targetString":"m:2","HP":0}""", Rises));
        game.Do(hides.Object.DestroyNow);
        Toggle(NPCToggleMachine.ToggleType.SHOW);
        Assert.True(IsSeenAfter());
        Assert.False(IsSeenAfter("""{"Cmd":"entityDeath","targetString":"m:2","HP":0}"""));
        Assert.False(IsSeenAfter(Quests));
        Assert.True(IsSeenAfter(Rises));
    }

    /// <summary>The objective 13 belongs to another quest.</summary>
    [Theory, InlineData("", false), InlineData("13", true)]
    public void A_quest_is_not_complete_because_an_objective_has_its_number(string objective, bool isMet)
    {
        game.Enter();
        TellAndWait(
            """{"Cmd":"questData","questsAccepted":[1],"questsCopmlete":[0],"quests":[{"QuestID":1,"Name":"Signs","turnin":[{"QOID":13,"QOType":2,"Quantity":1,"RefIDs":"x"},{"QOID":14,"QOType":2,"Quantity":1,"RefIDs":"y"}]}]}""",
            """{"Cmd":"rewardPlayer","questObjectives":[{"QuestID":1,"ID":13,"Quantity":1,"QOType":2,"RefIds":"x"}]}""");
        Assert.Equal(isMet, new MapMachineRequirement { Value = "13", Value2 = objective }.IsMet());
    }

    [Fact]
    public void Whoever_tries_a_guarded_thing_is_told_how_many_guards_are_left()
    {
        game.Enter();
        game.Do(() =>
        {
            var den = new SceneObject("den", Area.currentArea!.CurrentCell!.Transform) { IsActive = false };
            den.Add<MapMachine>().Actions = [new() { ActionType = MapMachineActionType.KillMonsters, Value = "103", Quantity = 3,
                FailMessage = "@remaining to go." }];
            den.IsActive = true;
        });
        game.Frames(300);
        game.Do(() => UINotify.Show("Something else."));
        game.Frames(300);
        game.Do(Scenes.Find("den")!.Get<MapMachine>()!.Interact);
        Assert.Equal((true, "3 to go."), (UINotify.Instance!.VisibleGameObject!.IsActive, UINotify.messageText!.Text));
    }

    [Fact]
    public void Things_that_the_server_places_do_their_work_when_it_says_so()
    {
        EnterAndBeGreeted();
        var box = new Machine
        {
            ID = 7, AssetName = "Tin", BundleData = new() { ID = 1, Filename = "maps/tallowby.ostrel3d", VersionContent = 1 },
            jsonData = """{"KillOnComplete":true,"Actions":[{"$type":"MAKillMonsters","TotalKills":0,"Message":"All gone."}]}""",
        };
        game.Do(box.loadAsset);
        game.Until(() => box.mGO != null, "the thing");
        var use = box.mGO!.Get<MachineInteract>()!;
        Tell("""{"Cmd":"machineInteract","machineID":8}""");
        Assert.False(use.isActivated);
        game.Do(() => use.OnWorldPress(default));
        Assert.True(use.isActivated);
        server.Send("""{"Cmd":"machineInteract","machineID":7}""");
        game.Until(() => !box.mGO.IsAlive(), "its end");
        Assert.Equal("All gone.", UINotify.messageText!.Text);
    }

    [Fact]
    public void Things_that_the_server_places_sound_as_their_author_wants()
    {
        game.Enter();
        var data = MachineData.Create("""
            {"Actions":[{"$type":"MANotify","SFX":"Ding"},{"$type":"MAKillMonsters","TotalKills":2,"SFX":"Dong"}]}
            """)!;
        var missing = new List<string>();
        void Note(LogLine line) => missing.Add(line.Text);
        Log.Written.Add(Note);
        game.Do(() => data.Actions.ForEach(static one => one.Execute()));
        Log.Written.Remove(Note);
        Assert.Equal(["SoundFX missing! Ding", "SoundFX missing! Dong"], missing);
    }

    [Theory]
    [InlineData(ActionStateCollisionTypes.MainPlayer, "Rowan")]
    [InlineData(ActionStateCollisionTypes.AnyPlayer, "Rowan Wren")]
    public void A_plate_in_the_ground_knows_who_stands_on_it(ActionStateCollisionTypes whom, string expected)
    {
        game.Enter();
        server.Send(BareServer.Guest(6, "Wren", 10, -6));
        game.Until(() => Entity.getPlayer(6)?.eGO != null, "somebody else");
        game.Do(() =>
        {
            foreach (var player in Entity.AllPlayers())
            {
                var plate = new SceneObject("plate") { IsActive = false };
                plate.Transform.WorldPosition = player.eGO!.Transform.WorldPosition;
                plate.Add<BoxCollider>().IsTrigger = true;
                var state = plate.Add<ActionState>();
                (state.interactionType, state.collisionType) = (ActionStateInteractionTypes.OnStandOn, whom);
                plate.Add<AS_SetVariable_Bool>().variableName = player.Name!;
                plate.IsActive = true;
            }
        });
        game.Frames(5);
        Assert.Equal(expected, string.Join(' ', new[] { "Rowan", "Wren" }.Where(ActionVariables.Has)));
        ActionVariables.Clear();
    }

    [Fact]
    public void Statues_also_appear_when_the_server_takes_its_time()
    {
        game.Enter();
        var pedestal = new SceneObject("pedestal") { IsActive = false };
        pedestal.Add<RandomStatue>();
        game.Do(() => pedestal.IsActive = true);
        game.Until(() => server.HasHeard("getRandomStatues"), "the question");
        game.Frames(300);
        string generation = server.Heard.FindLast(static one => one.Cmd == "getRandomStatues").Words[0];
        string answer = $$"""{"Cmd":"getRandomStatues","Gen":{{generation}},"Cids":[1],"Names":["Marla"]}""";
        server.Send(answer, answer);
        game.Until(() => pedestal.Find("StatueName")?.Get<WorldText>() is { Text: "MARLA" }
            && pedestal.Get<SpriteRenderer>()?.Sprite != null, "her statue");
        game.Do(() => pedestal.Get<DynamicStatue>()!.SetCid(1, "lamps.gg/AbC"));
        Assert.Equal("NAMELESS", pedestal.Find("StatueName")!.Get<WorldText>()!.Text);
    }

    [Theory]
    [InlineData("\"Success\":true,\"Message\":\"It is done.\"", "Statue: It is done.")]
    [InlineData("\"Message\":\"No marble.\"", "Whoops!: No marble.")]
    [InlineData("\"Message\":\"Later.\",\"CooldownRemainingMs\":61200", "Statue: Later.")]
    [InlineData(null, "Statue: Your statue is not ready yet. You need not wait here: you will be told when it is done.")]
    public void Whoever_orders_a_statue_is_told_what_has_become_of_it(string? answer, string told)
    {
        server.Arrival = server.Arrival.Replace("\"Age\":30", "\"Age\":30,\"achievements\":{\"ip25\":64}");
        game.Enter();
        string message = $$"""{"Cmd":"generateStatue",{{answer}}}""";
        if (answer != null) server.Answer("generateStatue", message);
        int character = SessionState.LoginData!.account!.chars![0].charid;
        game.Do(StatueGenerator.Generate);
        string Shown() => UIMessageBox.instance is { } box ? $"{box.TitleText!.Text}: {box.TextMessage.Text}" : "";
        game.Until(() => Shown() == told, told);
        if (answer?.StartsWith("\"Success", StringComparison.Ordinal) == true) Assert.True(StatuePictures.CurrentVersion(character) > 0);
        game.Frames(20);
        game.Do(() => UIMessageBox.instance!.ClickOkay());
        // Once is enough.
        if (answer != null) server.Send(message);
        game.Frames(50);
        Assert.Equal("", Shown());
    }

    [Fact]
    public void A_statue_that_takes_long_is_told_in_place_of_the_excuse()
    {
        server.Arrival = server.Arrival.Replace("\"Age\":30", "\"Age\":30,\"achievements\":{\"ip25\":64}");
        game.Enter();
        game.Do(StatueGenerator.Generate);
        game.Until(static () => UIMessageBox.instance is { IsWaiting: false }, "the excuse");
        Tell("""{"Cmd":"generateStatue","Success":true,"Message":"It is done."}""");
        Assert.Equal("It is done.", UIMessageBox.instance!.TextMessage.Text);
    }
}
