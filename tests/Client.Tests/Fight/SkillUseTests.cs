using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Input;
using Everglow.Skills;
using Everglow.Story;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Fight;

/// <summary>What a press of a skill does, and when. The server only sends what a test says.</summary>
public sealed class SkillUseTests : IDisposable
{
    const int Regular = 1, Hold = 2, Sweep = 3, Flex = 4;
    const string Bracing =
        "[{'Name':'MaxSkillHold','Slot':2,'Time':300},{'Name':'Restrict','Movement':true,'Skills':false,'Animation':'Castcharge','ReleaseMode':'Manual'},"
        + "{'Name':'PlayerAnimation','Animation':'Castcharge','Priority':'Looping'}]";

    readonly Arena arena = new();

    public SkillUseTests() => arena.Run.Trouble("silent=1");
    public void Dispose() => arena.Dispose();

    static Player Player => Arena.Player;
    static SkillExecutionState Gate => Arena.Driver.ExecutionState;
    static SkillSlotButton Button(int slot) => UISkillSlots.Instance!.GetSlot(slot)!;
    static bool Waits(int slot) => Button(slot).cooldown!.cooldownActive();

    void Press(int slot) => arena.Run.Do(() => Button(slot).UseSkill(false));
    int Asked(int slot) => arena.Sent.Count(line => line.Contains("\"gar\"") && line.Contains($"[\"{slot}\""));

    void Brace()
    {
        arena.Run.Do(() => InputManager.SetKeyDownMap(Hold, true));
        arena.Attack(Bracing, Hold, wait: false);
        arena.Run.Until(() => Player.isMovementBlocked, "the player to brace");
    }

    [Fact]
    public void A_queued_skill_waits_its_turn_and_is_dropped_when_it_makes_no_sense_any_more()
    {
        Press(Sweep);
        Press(Regular);
        Press(Hold);
        Assert.Equal((1, 0, 0), (Asked(Sweep), Asked(Regular), Asked(Hold)));
        arena.Attack("[]", Sweep);
        Assert.Equal((1, 0), (Asked(Regular), Asked(Hold)));

        // It was queued for another target.
        Press(Sweep);
        arena.Run.Do(() => Player.target = null);
        arena.Attack("[]", Regular);
        Assert.Equal(1, Asked(Sweep));
        Assert.Null(Gate.QueuedSlot);

        // The player has walked off.
        arena.Run.Do(() => Player.setTarget(arena.Foe));
        Press(Flex);
        Press(Sweep);
        Assert.Equal(Sweep, Gate.QueuedSlot);
        FakeDevices.Press("a");
        arena.Run.Frames(5);
        Assert.Null(Gate.QueuedSlot);
        // Now he only walks on after a blow.
        arena.Run.Do(() => Player.isMovementBlocked = true);
        Press(Sweep);
        arena.Run.Do(() => Player.isMovementBlocked = false);
        arena.Run.Frames(5);
        FakeDevices.Release("a");
        Assert.Equal(Sweep, Gate.QueuedSlot);
        arena.Run.Do(() => Gate.ClearQueuedSkill());
        arena.Attack("[]", Flex);
        Assert.Equal(1, Asked(Sweep));

        // A skill can be queued while its cooldown is almost over, but not while it is long.
        arena.Attack("[{'Name':'Cooldown','Slot':3,'CD':3000},{'Name':'Cooldown','Slot':1,'CD':700}]", Flex);
        Press(Sweep);
        Assert.Null(Gate.QueuedSlot);
        Press(Regular);
        Assert.Equal(1, Asked(Regular));
        arena.Run.Frames(40);
        Assert.Equal((1, 2), (Asked(Sweep), Asked(Regular)));
    }

    [Fact]
    public void A_cooldown_begins_with_its_animation_or_without_it_at_the_end()
    {
        arena.Attack($"[{Arena.DamageNode("m:900", 5, 95)},{{'Name':'PlayerAnimation','Animation':'Attack1'}},{{'Name':'Cooldown','Slot':1,'CD':2000,'Animation':'Attack1'}}]");
        arena.Run.Until(() => Waits(Regular), "the wait");
        Assert.True(Player.animation!.IsAnimationPlaying("Attack1") || Player.animation!.currentAnimation?.animationState == "Attack1");

        arena.Attack("[{'Name':'Cooldown','Slot':3,'CD':2000,'Animation':'thrash'}]", Sweep);
        arena.Run.Frames(2);
        Assert.True(Waits(Sweep));
        Assert.False(Button(Sweep).pendingCooldown);
    }

    [Fact]
    public void The_automatic_attack_is_sent_as_soon_as_possible_and_again_if_that_was_too_early()
    {
        arena.Run.Do(() => Player.currentState = Entity.State.Combat);
        arena.Run.Frames(5);
        Assert.Equal(1, Asked(0));
        arena.Attack("[{'Name':'Cooldown','Slot':0,'CD':600}]", 0);
        arena.Run.Frames(15);
        Assert.Equal(1, Asked(0));
        arena.Run.Frames(20);
        Assert.Equal(2, Asked(0));
        Assert.True(Waits(0));

        arena.Attack("[{'Name':'Cooldown','Slot':0,'CD':400}]", 0, NodeStatusCode.Fail);
        arena.Run.Frames(10);
        Assert.Equal(2, Asked(0));
        arena.Run.Frames(15);
        Assert.Equal(3, Asked(0));
    }

    [Fact]
    public void The_first_attack_follows_a_target_that_has_walked_on()
    {
        Monster? target = null;
        arena.Run.Do(() => target = Arena.Put(901, 1));
        arena.Run.Until(() => target!.animation != null, "a monster nearby");
        arena.Run.Do(() => Player.setTarget(target));
        arena.Run.Do(Button(0).PressSkill);
        Assert.Equal(1, Asked(0));
        arena.Run.Do(() => target!.eGO!.Transform.Position += new Vector3(12, 0, 0));
        arena.Run.Do(() =>
            new ResponseAttackInput { Caster = Player.TargetString, ContextId = "c1",
                Response =
                    JObject.Parse("{'Name':'Range','slot':0,'mode':'validate','type':'Hostile','target':'m:901','hrange':3,'vrange':2}") }
                    .Execute());
        Assert.Contains(arena.Sent, line => line.Contains("[\"0\",\"c1\",\"Range\",\"validate\",\"false\"]"));
        arena.Attack("[]", 0, NodeStatusCode.Fail);
        arena.Run.Until(() => Asked(0) == 2, "the attack after the charge");
        Assert.True(Combat.isTargetInRange(Player, target, 3, 2));
    }

    [Fact]
    public void A_cast_ends_when_it_ends_on_the_server_and_prevents_any_other()
    {
        bool IsShown() => MaximumSkillHoldBar.Get()!.IsShowingMode(MaximumSkillHoldBar.Modes.Cast);
        arena.Run.Do(() => Arena.Driver.StartCast("1", "c1", 1000, false, 300));
        arena.Run.Frames(30);
        Assert.True(IsShown());
        arena.Run.Frames(8);
        Assert.False(IsShown());
        arena.Run.Do(() => Arena.Driver.StartCast("3", "c2", 1000, false, 0));
        Assert.Contains(arena.Sent, line => line.Contains("[\"3\",\"c2\",\"Cast\",\"false\"]"));
        arena.Attack("[]");
        arena.Run.Do(() => Arena.Driver.StartCast("3", "c3", 1000, false, 900));
        Assert.True(IsShown());
        Assert.DoesNotContain(arena.Sent, line => line.Contains("\"c1\"") || line.Contains("\"c3\""));
    }

    [Fact]
    public void A_cast_without_an_answer_ends()
    {
        Press(Regular);
        arena.Attack("[{'Name':'PlayerAnimation','Animation':'Castcharge','Priority':'Looping'}]",
            status: NodeStatusCode.Pending, wait: false);
        arena.Run.Do(() => Arena.Driver.StartCast("1", "c1", 400, true, 0));
        arena.Run.Frames(60);
        Assert.True(Player.animation!.IsAnimationPlaying("Castcharge"));
        arena.Run.Frames(70);
        Assert.False(Player.animation!.IsAnimationPlaying("Castcharge"));
        Press(Flex);
        Assert.Equal(1, Asked(Flex));
    }

    [Fact]
    public void A_spell_whose_target_died_during_the_cast_leaves_the_player_free()
    {
        Press(Regular);
        arena.Attack("[{'Name':'PlayerAnimation','Animation':'Castcharge','Priority':'Looping'}]",
            status: NodeStatusCode.Pending, wait: false);
        arena.Run.Frames(5);
        arena.Attack("[{'Name':'SpellAnimation','FX':'Projectile','SpellGraphic':'','Animation':'Cast1','targets':[]}]");
        arena.Run.Frames(5);
        Assert.False(Player.animation!.IsAnimationPlaying("Castcharge"));
        Press(Flex);
        Assert.Equal(1, Asked(Flex));
    }

    [Fact]
    public void A_held_skill_is_used_when_its_bar_is_full_and_ends_with_the_cell()
    {
        Brace();
        arena.Run.Frames(25);
        Assert.Equal(1, Asked(Hold));
        arena.Attack("[{'Name':'RestrictRelease'}]", Hold);
        Assert.False(Player.isMovementBlocked);

        Brace();
        arena.Run.Do(() => Player.onLeavingFrame());
        Assert.False(MaximumSkillHoldBar.Get()!.IsShowing);
        Assert.Contains(arena.Sent, line => line.Contains("cancelCharge") && line.Contains("\"2\""));
        arena.Run.Do(() => InputManager.SetKeyDownMap(Hold, false));
        arena.Run.Frames(3);
        Assert.Equal(1, Asked(Hold));
        Assert.False(Player.isMovementBlocked);
    }

    [Fact]
    public void A_held_skill_that_leaves_the_class_ends_with_its_key()
    {
        Brace();
        arena.Run.Do(Arena.Driver.startSkillStream);
        arena.Run.Do(static () => new ResponseActions { skillList = [] }.Execute());
        arena.Run.Do(() => InputManager.SetKeyDownMap(Hold, false));
        arena.Run.Frames(3);
        Assert.Equal((false, false, 0), (Player.isMovementBlocked, MaximumSkillHoldBar.Get()!.IsShowing, Asked(Hold)));
        Assert.Null(Player.channel);
        Assert.False(Player.animation!.IsAnimationPlaying("Castcharge"));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_skill_released_before_its_animation_is_not_held_for_ever(bool forAnotherOne)
    {
        arena.Run.Do(() => InputManager.SetKeyDownMap(Hold, true));
        arena.Attack($"[{Arena.DamageNode("m:900", 30, 70)},{{'Name':'PlayerAnimation','Animation':'thrash'}}]");
        arena.Attack(Bracing, Hold, wait: false);
        if (forAnotherOne) Press(Flex);
        else arena.Attack("[{'Name':'RestrictRelease'},{'Name':'PlayerAnimation','Animation':'Attack3','Priority':'High'}]", Hold);
        arena.Run.Frames(100);
        Assert.False(Player.animation!.IsAnimationPlaying("Castcharge"));
        Assert.True(Player.animation!.CanInterruptForSkill(Skill.ActionType.Regular));
        // The next cast of another skill must not block the player.
        arena.Attack("[{'Name':'PlayerAnimation','Animation':'Castcharge','Priority':'Looping'}]",
            status: NodeStatusCode.Pending, wait: false);
        arena.Run.Frames(5);
        Assert.False(Player.isMovementBlocked);
    }

    [Theory, InlineData(3), InlineData(4)]
    public void The_bar_of_a_held_skill_closes_when_its_key_is_released(int action)
    {
        arena.Attack($"[{{'Name':'SwapSkill','Slot':2,'Skill':{{'id':9,'act':{action},'nam':'Reading'}}}}]", Hold);
        arena.Run.Do(() => InputManager.SetKeyDownMap(Hold, true));
        arena.Attack("[{'Name':'MaxSkillHold','Slot':2,'Time':4000}]", Hold, wait: false);
        arena.Run.Frames(3);
        Assert.True(MaximumSkillHoldBar.Get()!.IsShowing);
        arena.Run.Do(() => InputManager.SetKeyDownMap(Hold, false));
        arena.Run.Frames(3);
        Assert.False(MaximumSkillHoldBar.Get()!.IsShowing);
    }

    [Fact]
    public void The_reason_for_a_failed_attempt_is_shown_again_at_the_next_one()
    {
        for (int i = 0; i < 3; i++)
        {
            arena.Run.Do(() => Arena.Driver.DisplayCombatMessage("You are stunned!"));
            arena.Run.Frames(90);
            Assert.NotNull(Scenes.Find("QuestRewardText(Clone)"));
        }
        arena.Run.Frames(60);
        Assert.Null(Scenes.Find("QuestRewardText(Clone)"));
    }

    /// <summary>In the last case the controller is unplugged.</summary>
    [Theory, InlineData("<Keyboard>/3"), InlineData("<Mouse>/leftButton"), InlineData("finger"), InlineData("<Gamepad>/buttonWest"),
        InlineData("unplugged")]
    public void A_held_skill_ends_when_its_key_or_device_is_gone(string hand)
    {
        var button = (UiRect)Button(Hold).Transform;
        var at = button.AreaOnScreen().Center;
        string control = hand == "unplugged" ? "<Gamepad>/buttonWest" : hand;
        if (control.Contains("Mouse")) FakeDevices.Move(at);
        if (control.Contains("Gamepad")) FakeDevices.Press("<Gamepad>/leftTrigger");
        arena.Run.Frames(2);
        if (hand == "finger") FakeDevices.Touch(0, at, true);
        else FakeDevices.Press(control);
        arena.Run.Frames(2);
        arena.Attack(Bracing.Replace("300", "3000"), Hold, wait: false);
        arena.Run.Frames(20);
        Assert.Equal((1, true), (Asked(Hold), Player.isMovementBlocked));

        if (hand == "finger") FakeDevices.Touch(0, at, false);
        else if (hand == "unplugged") FakeDevices.Unplug();
        else FakeDevices.Release(control);
        arena.Run.Frames(3);
        Assert.Equal(2, Asked(Hold));
    }

    [Fact]
    public void After_a_held_skill_was_refused_the_player_can_walk_again()
    {
        Brace();
        arena.Run.Do(() => InputManager.SetKeyDownMap(Hold, false));
        arena.Run.Frames(2);
        arena.Attack("[]", Hold, NodeStatusCode.Fail);
        Assert.False(Player.isMovementBlocked);

        Brace();
        arena.Run.Do(() => InputManager.SetKeyDownMap(Hold, false));
        arena.Run.Until(() => !Player.isMovementBlocked, "the way to be free without an answer");
        Assert.Equal(2, Asked(Hold));
    }

    /// <summary>It may end before the time at which it would allow the player to move.</summary>
    [Theory]
    [InlineData("'Time':1", "", "")]
    [InlineData("'Time':0.9", "", "{'Name':'AnimationCancel'}")]
    [InlineData("'Time':0.9", "'Priority':'High',", "{'Name':'PlayerAnimation','Animation':'Attack2','Priority':'High'}")]
    [InlineData("'ReleaseMode':'OnExit'", "'Priority':'Looping',",
        "{'Name':'PlayerAnimation','Animation':'Attack2','Priority':'Interrupt All'}")]
    public void An_animation_blocks_the_player_no_longer_than_it_plays(string release, string kind, string next)
    {
        foreach (string damage in new[] { "", Arena.DamageNode("m:900", 5, 95) + "," })
        {
            arena.Attack($"[{damage}{{'Name':'Restrict','Movement':true,'Skills':true,'Animation':'Attack1',{release}}},{{'Name':'PlayerAnimation',{kind}'Animation':'Attack1'}}]");
            arena.Run.Frames(4);
            Assert.Equal((true, true), (Player.isMovementBlocked, Player.isSkillBlocked));
            if (next != "") arena.Attack($"[{next}]", Flex);
            arena.Run.Frames(100);
            Assert.Equal((false, false), (Player.isMovementBlocked, Player.isSkillBlocked));
        }
    }

    [Fact]
    public void A_short_press_uses_a_skill_once_even_if_the_server_asks_questions()
    {
        arena.Run.Do(() =>
            new ResponseEquipActions { skillList = new() { [Flex] = new() { id = 9003, act = Skill.ActionType.Parallel } } }.Execute());
        Press(Flex);
        arena.Attack("[]", Flex, NodeStatusCode.Pending, wait: false);
        arena.Run.Do(() => new ResponseAttackInput { Caster = Player.TargetString, ContextId = "c1",
            Response = JObject.Parse("{'Name':'Dash','slot':4,'OffsetX':-9,'Duration':100}") }.Execute());
        arena.Run.Frames(20);
        arena.Attack("[]", Flex);
        arena.Run.Frames(3);
        Assert.Equal(1, Asked(Flex));
    }

    [Fact]
    public void Changing_cells_drops_skills_without_an_answer()
    {
        Press(Regular);
        arena.Run.Do(() => new ResponseAttackInput { Caster = Player.TargetString, ContextId = "c1",
            Response = JObject.Parse("{'Name':'Cast','slot':1,'Time':900}") }.Execute());
        Assert.False(Gate.CanExecuteSkill());
        arena.Run.Do(() => Area.currentArea!.exitCell(false));
        Press(Flex);
        Assert.Equal(1, Asked(Flex));
    }

    [Fact]
    public void A_charge_whose_target_is_gone_frees_the_player()
    {
        Monster? far = null;
        arena.Run.Do(() => far = Arena.Put(901, 14));
        arena.Run.Until(() => far!.animation != null, "a distant monster");
        arena.Run.Do(() => Player.setTarget(far));
        arena.Run.Do(() => Button(0).PressSkill());
        arena.Run.Frames(3);
        Assert.Equal((0, true), (Gate.ChargingSlot, Player.isCharging));
        // Another skill needs the player to stand still.
        arena.Run.Do(() => Arena.Driver.ArmPendingCastHold(Flex));
        arena.Run.Frames(3);
        Assert.Null(Gate.ChargingSlot);
        arena.Run.Do(() => Button(0).PressSkill());
        arena.Run.Frames(3);
        Assert.True(Player.isCharging);
        arena.Run.Do(() => Player.target = null);
        arena.Run.Frames(3);
        Assert.False(Player.isCharging);
        Press(Flex);
        Assert.Equal(1, Asked(Flex));
    }

    [Fact]
    public void Behind_a_dialog_hits_change_health_without_a_number()
    {
        SceneObject? popup = null;
        arena.Run.Do(() => (popup = new SceneObject("Popup")).Add<Apop>());
        arena.Run.Frames(2);
        arena.Attack($"[{Arena.DamageNode("m:900", 100, 0)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]");
        arena.Run.Do(() => new MonDeath { targetString = "m:900", HP = 0, efbTargetString = Player.TargetString }.Execute());
        arena.Run.Until(() => arena.Foe.currentState == Entity.State.Dead, "the monster's fall");
        Assert.Equal(0, arena.Foe.HP);
        Assert.Null(Scenes.Find("HUDCanvas/Normal(Clone)"));
        arena.Run.Do(() => popup!.Destroy());
    }

    [Fact]
    public void A_change_of_class_ends_everything_of_the_old_one()
    {
        arena.Attack("[{'Name':'Cooldown','Slot':1,'CD':900}]");
        Brace();
        Press(Regular);
        arena.Run.Do(() =>
            new ResponseEquipActions { skillList = new() { [1] = new() { id = 9001, nam = "Another" },
                [2] = new() { id = 9002, act = Skill.ActionType.Channel } } }.Execute());
        Assert.False(Player.isMovementBlocked);
        Assert.False(Waits(Regular));
        Press(Regular);
        Assert.Equal(1, Asked(Regular));
        arena.Attack("[{'Name':'Cooldown','Slot':1,'CD':3000}]");
        // The end of the old cooldown must not end the new one.
        arena.Run.Frames(60);
        Assert.True(Waits(Regular));
        arena.Run.Do(() => InputManager.SetKeyDownMap(Hold, false));
        arena.Run.Frames(3);
        Assert.Equal(0, Asked(Hold));
    }
}
