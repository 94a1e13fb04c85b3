using Everglow.Core;
using Everglow.Engine.Animation;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Machines;
using Everglow.Story;
using Type = Everglow.Machines.MapMachineActionType;

namespace Everglow.Client.Tests.Machines;

public sealed class MachineTests : IDisposable
{
    readonly Host host = new(HostOptions.Headless);
    readonly List<string> sent = [];

    public MachineTests()
    {
        Visit.Prepare();
        Player.createMainPlayer(new ComUserData { uid = 7, Name = "Rowan", strGender = "M", intLevel = 2, intState = 1 });
        new SceneObject("Server").Add<Tellum>();
        Tellum.RawRequestSent.Add(sent.Add);
    }

    public void Dispose() => Tellum.RawRequestSent.Remove(sent.Add);

    static MapMachine Make(Action<MapMachine> set, params MapMachineAction[] actions)
    {
        var it = new SceneObject("lever") { IsActive = false };
        foreach (string state in new[] { "NotReady", "Ready", "Using", "Used" }) new SceneObject(state, it.Transform);
        it.Find("Using")!.Add<TransitionalState>();
        var machine = it.Add<MapMachine>();
        machine.Actions = [.. actions];
        set(machine);
        it.IsActive = true;
        return machine;
    }

    void Frames(int count)
    {
        for (int i = 0; i < count; i++) host.RunFrame();
    }

    static void Accept(int quest) => new ResponseQuestData
    {
        quests = [new() { QuestID = quest, turnin = [new() { QOID = 81, Quantity = 1, Name = "Lamps" }] }], questsCopmlete = [0],
        questsAccepted = [quest],
    }.Execute();

    [Theory]
    [InlineData(Type.CompleteQuest, "4", "tryQuestComplete")]
    [InlineData(Type.OpenShop, "2744", "loadShop")]
    [InlineData(Type.StartCutscene, "3", "getCutscene")]
    [InlineData(Type.GotoCell, "Fair,Spawn", "")]
    [InlineData(Type.OpenApop, "161", "getApop")]
    [InlineData(Type.ShowDialog, "2", "")]
    [InlineData(Type.TransferToMapNoPopUp, "tallowby", "")]
    [InlineData(Type.TransferToMap, "wickworks", "")]
    [InlineData(Type.ShowQuests, "13,14", "")]
    [InlineData(Type.PlayerSay, "", "")]
    [InlineData(Type.OtherPlayersSay, "", "")]
    [InlineData(Type.Notify, "", "")]
    [InlineData(Type.PlaySFX_Value, "SFX_Fire", "")]
    [InlineData(Type.PlayBackgroundMusic_ValueID, "none", "")]
    [InlineData(Type.QuestObjective, "81", "")]
    [InlineData(Type.NoAction, "", "")]
    [InlineData(Type.PlayAnimation, "", null)]
    [InlineData(Type.KillMonsters, "103", null)]
    public void Actions_ask_the_server_and_say_whether_they_are_complete(Type type, string value, string? request)
    {
        var machine = Make(static _ => { }, new MapMachineAction { ActionType = type, Value = value, Quantity = 2 });
        Assert.True(machine.IsReady);
        machine.Interact();
        if (request == null) Assert.True(machine.IsReady);
        else
        {
            Assert.True(machine.IsUsing);
            if (request != "") Assert.Contains(sent, line => line.Contains(request, StringComparison.OrdinalIgnoreCase));
        }
    }

    [Fact]
    public void A_machine_waits_for_its_quest_and_tells_the_server_when_it_has_moved()
    {
        var machine = Make(static it => it.Requirements = [new() { RequirementType = MapMachineRequirementType.OnQuest, Value = "8" }],
            new MapMachineAction { ActionType = Type.QuestObjective, Value = "81" });
        Assert.Equal("NotReady", machine.CurrentStateName);
        Accept(8);
        machine.SetState();
        Assert.True(machine.IsReady);
        machine.Interact();
        Frames(60);
        Assert.True(machine.IsUsed);
        Assert.Contains(sent, static line => line.Contains("machineInteract") && line.Contains("lever"));
    }

    [Fact]
    public void Who_leaves_while_it_moves_has_used_it_and_it_comes_back_after_its_time()
    {
        var machine = Make(static it => it.Respawn = new() { minTime = 2, maxTime = 2 },
            new MapMachineAction { ActionType = Type.QuestObjective, Value = "111" });
        machine.Interact();
        machine.Object.IsActive = false;
        Frames(1);
        machine.Object.IsActive = true;
        machine.SetState();
        Assert.True(machine.IsUsed);
        Assert.Single(sent, static line => line.Contains("machineInteract"));
        Frames(150);
        Assert.True(machine.IsReady);
    }

    [Fact]
    public void Every_use_of_what_grows_again_reaches_the_server()
    {
        var machine = Make(static it => it.Respawn = new() { minTime = 1, maxTime = 1 },
            new MapMachineAction { ActionType = Type.QuestObjective, Value = "111" });
        for (int uses = 1; uses <= 3; uses++)
        {
            Assert.True(machine.IsReady);
            machine.Interact();
            Frames(100);
            Assert.Equal(uses, sent.Count(static line => line.Contains("machineInteract")));
        }
    }

    [Fact]
    public void Who_gives_up_a_quest_can_no_longer_use_its_machines()
    {
        Accept(8);
        var machine = Make(static it => it.Requirements = [new() { RequirementType = MapMachineRequirementType.OnQuest, Value = "8" }]);
        Assert.True(machine.IsReady);
        PlayerQuestData.Mine.removeAcceptedQuest(8);
        Assert.Equal("NotReady", machine.CurrentStateName);
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 110)]
    public void A_door_that_waits_for_a_death_does_not_wait_for_ever(bool dies, int frames)
    {
        var door = Make(static it => it.SyncToEntityDeath = 4);
        door.Interact();
        Frames(50);
        Assert.True(door.IsReady);
        Entity.Killed.Raise(new Monster(9, new() { MonID = dies ? 4 : 5, intState = 1 }, true));
        Frames(frames);
        Assert.False(door.IsReady);
    }

    [Fact]
    public void Deaths_count_also_after_the_player_was_elsewhere_and_when_the_machine_starts_again()
    {
        var machine = Make(static it => it.Requirements = [new() { RequirementType = MapMachineRequirementType.PlayerLevel, Value = "1" }],
            new MapMachineAction { ActionType = Type.KillMonsters, Value = "-1", Quantity = 2 });
        Entity.Killed.Raise(Entity.mainPlayer!);
        machine.Object.IsActive = false;
        Entity.Killed.Raise(Entity.mainPlayer!);
        machine.Object.IsActive = true;
        Assert.True(machine.IsReady);
        Entity.Killed.Raise(Entity.mainPlayer!);
        Assert.True(machine.IsUsed);
        machine.ResetMachine();
        Assert.True(machine.IsUsed);
        Assert.NotEqual(Layers.Find("FakeUI"), machine.Object.Layer);          // or it would still take the clicks
    }

    [Fact]
    public void The_check_finds_machines_whose_animation_does_not_end_their_state()
    {
        var machine = Make(static _ => { });
        Assert.Empty(EndlessStates.In(machine.Object));
        var animator = machine.Object.Find("Using")!.Add<Animator>();
        animator.Set = new("Lever", new AnimatorState("Pull", new Clip("pull", 1)));
        Assert.Contains("lever/Using", Assert.Single(EndlessStates.In(machine.Object)));
        animator.Set = new("Lever",
            new AnimatorState("Pull", new Clip("pull", 1) { Calls = [new(1, "TransitionalState.GoTransition", null)] }));
        Assert.Empty(EndlessStates.In(machine.Object));
    }

    [Fact]
    public void Machines_of_the_server_do_only_what_is_known()
    {
        var data =
            MachineData.Create("""{"interactionType":1,"KillOnComplete":true,"Actions":[{"$type":"X.MANotify, Game","Message":"Click."},{"$type":"System.IO.FileInfo, System"}]}""")!;
        Assert.Equal((InteractionType.COLLIDE, true, "Click."),
            (data.interactionType, data.KillOnComplete, Assert.Single(data.Actions).Message));
        Assert.Null(MachineData.Create("{"));
    }
}
