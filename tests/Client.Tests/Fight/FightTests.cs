using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Skills;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Fight;

/// <summary>How combat is shown, in whatever order the server's messages arrive.</summary>
public sealed class FightTests : IDisposable
{
    readonly Arena arena = new();

    public void Dispose() => arena.Dispose();

    Monster Foe => arena.Foe;
    static Player Player => Arena.Player;

    [Theory, InlineData(5), InlineData(60), InlineData(200)]
    public void Damage_is_shown_when_the_hit_lands(int framesPerSecond)
    {
        float hit = 0;
        arena.Run.Do(() => Player.currentState = Entity.State.Combat);
        arena.Attack($"[{Arena.DamageNode("m:900", 30, 70)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]");
        Assert.Equal((100, 1), (Foe.HP, Foe.damageTickets));
        float began = arena.Run.Host.Clock.Now;
        for (int i = 0; i < 2 * framesPerSecond && Foe.HP == 100; i++) arena.Run.Host.RunFrame(1f / framesPerSecond);
        hit = arena.Run.Host.Clock.Now - began;
        Assert.Equal((70, 0), (Foe.HP, Foe.damageTickets));
        Assert.InRange(hit, 0.15f, 0.5f + 2f / framesPerSecond);
        Assert.NotNull(Scenes.Find("HUDCanvas/Normal(Clone)"));
    }

    [Fact]
    public void Each_swing_of_a_skill_shows_its_own_number()
    {
        string[] swings = ["Attack1", "Attack2", "Attack3"];
        arena.Run.Do(() => Player.currentState = Entity.State.Combat);
        arena.Attack($"[{string.Join(',', swings.Select(static (swing, i) =>
            $"{Arena.DamageNode("m:900", 10, 90 - 10 * i)},{{'Name':'PlayerAnimation','Animation':'{swing}'}}"))}]");
        for (int i = 0; i < swings.Length; i++)
        {
            int left = 90 - 10 * i;
            arena.Run.Until(() => Foe.HP <= left, swings[i]);
            Assert.Equal((left, swings[i]), (Foe.HP, Player.animation!.Playing));
        }
        Assert.Equal(0, Foe.damageTickets);
    }

    [Fact]
    public void A_blow_during_a_change_of_clothes_shows_its_number()
    {
        arena.Run.Do(() => Player.currentState = Entity.State.Combat);
        arena.Attack($"[{Arena.DamageNode("m:900", 10, 90)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]");
        arena.Run.Do(() => Player.animation!.RebindRig());
        Assert.Equal((90, true), (Foe.HP, Scenes.First<BattleTextBouncer>() is { isPlaying: true }));
    }

    [Theory, InlineData(1, true), InlineData(0, false)]
    public void The_automatic_attack_runs_to_distant_players_of_another_team_only(int team, bool runs)
    {
        arena.Run.Until(static () => Player.isClassBundleReady, "the class");
        var other = Friend;
        arena.Run.Do(() =>
        {
            other.pvpTeam = (byte)team;
            other.setLocalPosition(Player.getPosition().X + 12, Player.getPosition().Y);
            Player.setTarget(other);
        });
        arena.Run.Do(static () => UISkillSlots.Instance!.GetSlot(0)!.PressSkill());
        Assert.Equal(runs, Player.isCharging);
    }

    [Fact]
    public void A_monster_dies_after_its_last_damage_number_and_not_before()
    {
        arena.Run.Do(() => Player.currentState = Entity.State.Combat);
        arena.Attack($"[{Arena.DamageNode("m:900", 30, 70)},{Arena.DamageNode("m:900", 70, 0)},{{'Name':'Hit','Animation':'Attack1','Time':0.7}},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]");
        arena.Run.Do(() => new MonDeath { targetString = "m:900", HP = 0, efbTargetString = Player.TargetString }.Execute());
        arena.Run.Until(() => Foe.HP == 70, "the first hit");
        Assert.Equal(Entity.State.Alive, Foe.currentState);
        arena.Run.Until(() => Foe.currentState == Entity.State.Dead, "the end of the monster");
        Assert.Equal(0, Foe.HP);
        Assert.Null(Player.target);
        arena.Run.Until(() => Foe.eGO is { IsActive: false }, "the monster to vanish");

        // If the numbers never come, it dies all the same.
        Monster? other = null;
        arena.Run.Do(() => other = Arena.Put(901, -4));
        arena.Run.Until(() => other!.animation != null, "another one");
        arena.Run.Do(() =>
        {
            other!.damageTickets = 3;
            Player.animation!.queuedAnimations.Clear();
            new MonDeath { targetString = "m:901", HP = 0, efbTargetString = "p:4711" }.Execute();
        });
        Assert.NotEqual(Entity.State.Dead, other!.currentState);
        arena.Run.Frames(250);
        Assert.Equal(Entity.State.Dead, other.currentState);
    }

    [Fact]
    public void Unknown_nodes_and_animations_do_not_block_the_player()
    {
        arena.Run.Expect("no such step");
        arena.Attack($"[{{'Name':'Whatever'}},7,{{'Name':'Cooldown'}},{Arena.DamageNode("m:4711", 5, 5)},{Arena.DamageNode("m:900", 10, 90)},{{'Name':'PlayerAnimation','Animation':'NoSuchMove'}},{{'Name':'PlayerAnimation','Animation':'NoSuchMove','Priority':'Looping'}}]");
        arena.Run.Frames(20);
        Assert.Equal(90, Foe.HP);
        Assert.True(Player.animation!.CanInterruptForSkill(Skill.ActionType.Regular));
        Assert.True(Arena.Driver.ExecutionState.CanExecuteSkill());
        Assert.All(arena.Run.TakeErrors(), error => Assert.Matches(@"index 2 \(node 'Cooldown'\)|m:4711", error));
    }

    /// <summary>Such a clip has no end, and no mark for the hit.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void An_attack_with_a_clip_that_repeats_hits_once_and_ends(bool isMonster)
    {
        Entity attacker = isMonster ? Foe : Player, target = isMonster ? Player : Foe;
        int left = target.HP - 10;
        arena.Attack($"[{Arena.DamageNode(target.TargetString, 10, left)},{{'Name':'PlayerAnimation','Animation':'{(isMonster ? "Walk" : "Run")}'}}]", isMonster ? -1 : 1, caster: attacker.TargetString);
        arena.Run.Frames(100);
        Assert.Equal((left, 0), (target.HP, target.damageTickets));
        Assert.Null(attacker.animation!.currentAnimation);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void The_screen_goes_dark_after_the_last_hit_in_whatever_order_the_messages_arrive(bool deathFirst)
    {
        arena.Attack("[{'Name':'PlayerAnimation','Animation':'Attack2'}]");
        arena.Run.Do(() =>
        {
            Arena.Say($"[{Arena.DamageNode(Player.TargetString, 300, 0)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]", -1,
                NodeStatusCode.Success, "m:900");
            if (deathFirst) new ResponsePlayerDeath { userID = Player.ID }.Execute();
            new MonDeath { targetString = Player.TargetString, HP = 0, efbTargetString = "m:900" }.Execute();
            if (!deathFirst) new ResponsePlayerDeath { userID = Player.ID }.Execute();
        });
        // For all others he is dead already, so he strikes no more.
        Assert.NotEqual(Entity.State.Dead, Player.currentState);
        Assert.Null(Player.animation!.currentAnimation);
        arena.Sent.Clear();
        arena.Run.Do(static () => UISkillSlots.Instance!.GetSlot(0)!.UseSkill(false));
        Assert.DoesNotContain(arena.Sent, static line => line.Contains("\"gar\""));
        arena.Run.Until(() => Player.currentState == Entity.State.Dead, "the player's fall");
        Assert.Equal(0, Player.HP);
        Assert.NotNull(Scenes.Find("UIRespawn(Clone)"));
        arena.Run.Do(() => new ResponseResPlayer { unm = Player.Name, HP = 50, MaxHP = 250 }.Execute());
        Assert.Equal((Entity.State.Alive, 50), (Player.currentState, Player.HP));
    }

    [Fact]
    public void Numbers_speech_and_sparks_do_not_follow_the_player_into_the_next_cell()
    {
        arena.Run.Do(static () => UIChatActions.SpawnBubble(Player.Name, "Goodbye"));
        arena.Attack($"[{Arena.DamageNode("m:900", 30, 70)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]");
        arena.Run.Do(static () => new ResponseCellJoin { Frame = "Lane", Pad = "Spawn" }.Execute());
        var sparks = Player.eGO!.Get<ParticleDisablerOnMapSwitch>()!;
        Assert.True(sparks.IsStoppedForTransition);
        arena.Run.Frames(2);
        Assert.Equal((70, 0), (Foe.HP, Foe.damageTickets));
        Assert.Null(Scenes.First<BattleTextBouncer>());
        Assert.Null(Scenes.First<UIBubbleTrack>());
        arena.Run.Until(() => !sparks.IsStoppedForTransition, "the effects of the player");
    }

    [Fact]
    public void A_player_who_stands_idle_because_his_target_is_far_away_is_told_so_once()
    {
        arena.Run.Do(() => Foe.setLocalPosition(Foe.X + 12, Foe.Y));
        arena.Run.Do(static () => Player.currentState = Entity.State.Combat);
        arena.Run.Until(IsOutOfRange, "the reason");
        arena.Run.Until(static () => !IsOutOfRange(), "the end of the message");
        arena.Run.Frames(150);
        Assert.False(IsOutOfRange());
    }

    static bool IsOutOfRange() => Scenes.Find("QuestRewardText(Clone)")?.GetBelow<TextLabel>(true)?.Text == Combat.OutOfRange;

    [Fact]
    public void An_enemy_that_a_controller_only_aims_at_is_not_out_of_range_before_the_first_blow()
    {
        arena.Run.Do(() =>
        {
            LastUsedInputDevice.Set(LastUsedInputDevice.Kind.Gamepad);
            Foe.setLocalPosition(Foe.X + 12, Foe.Y);
            Player.currentState = Entity.State.Combat;
        });
        arena.Run.Frames(150);
        Assert.False(IsOutOfRange());
        arena.Run.Do(() => Foe.HP = Foe.MaxHP / 2);
        arena.Run.Until(IsOutOfRange, "the reason");
    }

    [Fact]
    public void Whoever_is_badly_hurt_for_the_first_time_learns_which_key_or_button_eats_soup()
    {
        Assert.Equal("Small Soup", Entity.myPlayerData.playerInventory.QuickslotItem?.Name);
        void Hurt(int part)
        {
            arena.Run.Do(() => Player.HP = Player.MaxHP / part);
            arena.Run.Frames(2);
        }
        bool IsTold(string how) => ChatLines.All.Any(line => line.Contains("Small Soup helps: " + how));
        Hurt(2);
        Assert.False(IsTold(""));
        arena.Run.Do(static () => LastUsedInputDevice.Set(LastUsedInputDevice.Kind.Gamepad));
        Hurt(4);
        Assert.True(IsTold("press Left Trigger, then Right Bumper."));
        arena.Run.Do(static () => LastUsedInputDevice.Set(LastUsedInputDevice.Kind.KeyboardMouse));
        Hurt(1);
        Hurt(4);
        Assert.False(IsTold("press 6."));
    }

    [Fact]
    public void Damage_from_a_player_who_has_left_counts_and_delays_no_death()
    {
        arena.Run.Do(() =>
            Arena.Say($"[{Arena.DamageNode(Player.TargetString, 30, 200)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]", -1,
                NodeStatusCode.Success, "m:900"));
        arena.Run.Frames(2);
        Assert.Equal((250, 1), (Player.HP, Player.damageTickets));
        arena.Run.Do(() => Foe.DestroyGameObject());
        Assert.Equal((200, 0), (Player.HP, Player.damageTickets));
        Assert.Null(Player.target);
    }

    [Fact]
    public void Damage_from_before_a_respawn_does_not_count_after_it()
    {
        arena.Run.Trouble("silent=1");
        arena.Run.Do(() =>
        {
            Arena.Say($"[{Arena.DamageNode(Player.TargetString, 300, 0)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]", -1,
                NodeStatusCode.Success, "m:900");
            new MonDeath { targetString = Player.TargetString, HP = 0, efbTargetString = "m:900" }.Execute();
        });
        arena.Run.Frames(2);
        arena.Run.Do(() => new ResponseResPlayer { unm = Player.Name, HP = 250, MaxHP = 250 }.Execute());
        arena.Run.Frames(60);
        Assert.Equal((Entity.State.Alive, 250), (Player.currentState, Player.HP));
        Assert.Null(Scenes.Find("UIRespawn(Clone)"));
    }

    [Fact]
    public void A_player_who_arrives_dead_lies_there_and_can_respawn()
    {
        arena.Run.Do(() => Player.currentState = Entity.State.Dead);
        arena.Run.Do(() => new ResponseCellJoin { Frame = "Enter", Pad = "Spawn" }.Execute());
        Assert.NotNull(Scenes.Find("UIRespawn(Clone)"));
        arena.Run.Do(() => Player.animation!.RebindRig());
        Assert.Equal(("Die", true), (Player.avt!.getAnimator()!.Current.Name, Player.avt!.getAnimator()!.Current.Share >= 1));
    }

    [Fact]
    public void The_second_part_of_a_skill_waits_for_the_first()
    {
        arena.Run.Do(() => Player.currentState = Entity.State.Combat);
        arena.Attack($"[{Arena.DamageNode("m:900", 10, 90)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]", seq: 5);
        arena.Attack("[{'Name':'Resource','Amount':33}]", status: NodeStatusCode.Header, afterSeq: 5);
        arena.Run.Until(() => Foe.HP == 90, "the first part");
        float began = arena.Run.Host.Clock.Unscaled;
        Assert.NotEqual(33, Player.RP);
        arena.Run.Until(() => Player.RP == 33, "the second part");
        Assert.InRange(arena.Run.Host.Clock.Unscaled - began, 0.2f, 0.4f);
    }

    [Fact]
    public void Unanswered_and_refused_skills_block_nothing()
    {
        arena.Run.Trouble("silent=1");
        arena.Run.Do(() => UISkillSlots.Instance!.GetSlot(4)!.UseSkill(false));
        Assert.Contains(arena.Sent, line => line.Contains("\"gar\"") && line.Contains("[\"4\",\"m:900\"]"));
        Assert.False(Arena.Driver.ExecutionState.CanExecuteSkill());
        arena.Run.Frames(10);
        arena.Run.Do(() => new ResponseAttackInput { Caster = Player.TargetString, ContextId = "c1",
            Response = JObject.Parse("{'Name':'Hitbox','slot':4}"), ReturnType = ReturnTypes.always }.Execute());
        Assert.True(Arena.Driver.ExecutionState.IsSlotAwaitingInput(4));
        // Skills use real time, not the game's clock.
        arena.Run.Until(() => Arena.Driver.ExecutionState.CanExecuteSkill(), "the skills to be free again");

        arena.Attack("[]", 2, NodeStatusCode.Fail, error: "Not enough Mana!,35");
        Assert.True(UISkillSlots.Instance!.GetSlot(2)!.blockerImage!.IsActive);
        Assert.True(Arena.Driver.ExecutionState.CanExecuteSkill());
    }

    [Fact]
    public void Releasing_a_held_skill_works_while_the_player_types()
    {
        arena.Run.Trouble("silent=1");
        arena.Run.Do(() => InputManager.SetKeyDownMap(2, true));
        arena.Attack("[{'Name':'MaxSkillHold','Slot':2,'Time':3000},{'Name':'Restrict','Movement':true,'Skills':false,'Animation':'Castcharge','ReleaseMode':'Manual'},{'Name':'PlayerAnimation','Animation':'Castcharge','Priority':'Looping'}]", 2, wait: false);
        arena.Run.Until(() => Player.isMovementBlocked, "the player to brace");
        Assert.True(MaximumSkillHoldBar.Get()!.IsShowing);
        arena.Run.Frames(20);
        Assert.DoesNotContain(arena.Sent, line => line.Contains("\"gar\""));
        arena.Run.Do(() =>
        {
            InputManager.DisableInput();
            InputManager.SetKeyDownMap(2, false);
        });
        arena.Run.Frames(3);
        Assert.Contains(arena.Sent, line => line.Contains("\"gar\"") && line.Contains("[\"2\""));
        arena.Run.Do(InputManager.EnableInput);
    }

    [Fact]
    public void Death_ends_a_held_skill()
    {
        arena.Run.Do(() => InputManager.SetKeyDownMap(2, true));
        arena.Attack("[{'Name':'MaxSkillHold','Slot':2,'Time':3000},{'Name':'Restrict','Movement':true,'Skills':false,'Animation':'Castcharge','ReleaseMode':'Manual'},{'Name':'PlayerAnimation','Animation':'Castcharge','Priority':'Looping'}]", 2, wait: false);
        arena.Run.Until(() => Player.isMovementBlocked, "the player to brace");
        arena.Run.Do(() => Player.Die(0));
        Assert.False(Player.isMovementBlocked);
        Assert.False(MaximumSkillHoldBar.Get()!.IsShowing);
        arena.Sent.Clear();
        arena.Run.Do(() => InputManager.SetKeyDownMap(2, false));
        arena.Run.Frames(3);
        Assert.DoesNotContain(arena.Sent, line => line.Contains("\"gar\""));
    }

    [Fact]
    public void The_server_is_told_which_targets_a_skill_hits()
    {
        void Ask(string request) =>
            arena.Run.Do(() => new ResponseAttackInput { Caster = Player.TargetString, ContextId = "c1",
                Response = JObject.Parse(request.Replace('\'', '"')) }.Execute());
        Ask("{'Name':'Range','slot':1,'mode':'find','type':'Hostile','hrange':9,'vrange':3}");
        Assert.Contains(arena.Sent, line => line.Contains("[\"1\",\"c1\",\"Range\",\"find\",\"true\",\"m:900\"]"));
        Ask("{'Name':'Hitbox','slot':1,'X':0,'Y':0,'Width':20,'Height':6}");
        Assert.Contains(arena.Sent, line => line.Contains("[\"1\",\"c1\",\"Hitbox\"") && line.Contains("\"m:900\""));
        Ask("{'Name':'Nonsense','slot':3}");
        Assert.Contains(arena.Sent, line => line.Contains("[\"3\",\"c1\",\"__inputcancel__\"]"));
        Ask("{'Name':'Cast','slot':2,'Time':400,'MoveBreak':true}");
        arena.Run.Frames(2);
        Assert.True(MaximumSkillHoldBar.Get()!.IsShowingMode(MaximumSkillHoldBar.Modes.Cast));
        arena.Run.Do(() => Player.setLocalPosition(Player.getPosition().X + 2, Player.getPosition().Y));
        arena.Run.Frames(3);
        Assert.Contains(arena.Sent, line => line.Contains("[\"2\",\"c1\",\"Cast\",\"false\"]"));
    }

    [Fact]
    public void A_hit_figure_recoils_and_then_stands_as_before()
    {
        arena.Run.Until(() => ParticlesManager.Instance!.GetParticle("Contact") != null, "the effects that all share");
        arena.Attack($"[{Arena.DamageNode("m:900", 10, 90)},{{'Name':'PlayerAnimation','Animation':'Attack1','Priority':'Attack'}}]");
        var bones = arena.Foe.avt!.getAnimator()!.Object.Find("Bones")!.Transform;
        arena.Run.Until(() => bones.Position.X != 0, "the start");
        arena.Run.Frames(40);
        Assert.Equal((0, 0, 0), (bones.Position.X, bones.Position.Y, bones.Angles.Z));
        // Effects that cannot be seen any more do not count towards the limit.
        Assert.Null(Scenes.First<PlayerSkillFX>());
    }

    static Player Friend => Entity.AllPlayers().First(static it => it.inSameFrame() && !it.isMainPlayer && it.animation.IsAlive());

    [Fact]
    public void A_friend_strikes_once_with_a_pose_that_repeats()
    {
        var friend = Friend;
        arena.Attack("[{'Name':'AnimationHitbox','Animation':'Castcharge'}]", -1, NodeStatusCode.Branch, friend.TargetString, false);
        arena.Run.Until(() => friend.animation!.IsAnimationPlaying("Castcharge"), "the pose");
        arena.Run.Until(() => !friend.animation!.IsAnimationPlaying("Castcharge"), "its end");
    }

    [Theory, InlineData(true), InlineData(false)]
    public void What_a_friend_has_hit_shows_at_his_blow_also_to_those_who_come_only_then(bool hasSeenItBegin)
    {
        const string Pose = "{'Name':'AnimationHitbox','Animation':'Attack2'";
        var friend = Friend;
        arena.Run.Until(() => friend.isClassBundleReady && ParticlesManager.Instance!.GetParticle("Slash", friend) != null, "the effects");
        var figure = friend.avt!.getAnimator()!;
        void Say(string nodes) => arena.Attack(nodes, -1, NodeStatusCode.Branch, friend.TargetString, false);
        if (hasSeenItBegin)
        {
            Say($"[{Pose}}}]");
            arena.Run.Until(() => figure.Current is { Name: "Attack2", Share: > 0.45f }, "the blow");
        }
        Say($"[{Arena.DamageNode("m:900", 30, 70)},{{'Name':'Particle','Particle':'Slash','Targets':['{friend.TargetString}'],'X':0,'Y':0,"
            + $"'Animation':'Attack2','Time':0.4}},{Pose},'Time':0.4}}]");
        arena.Run.Frames(2);
        Assert.Equal((70, "Attack2"), (Foe.HP, figure.Current.Name));
        Assert.InRange(figure.Current.Share, 0.4f, 0.7f);
        Assert.Single(CombatPlayer.ProjectileContainer!.Children, static it => it.Object.Name == "Slash(Clone)");
        // The next pose waits for the end of this one, and shows no effect of it.
        Say("[{'Name':'PlayerAnimation','Animation':'Attack2'}]");
        arena.Run.Until(() => figure.Current.Name != "Attack2" || figure.Current.Share < 0.4f, "the end of the blow");
        arena.Run.Until(() => figure.Current is { Name: "Attack2", Share: > 0.5f }, "the next blow");
        Assert.DoesNotContain(CombatPlayer.ProjectileContainer.Children, static it => it.Object.Name == "Slash(Clone)");
    }
}
