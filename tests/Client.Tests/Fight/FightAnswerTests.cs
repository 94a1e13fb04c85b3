/*
 * Plays fights over a connection to a BareServer, with messages written as raw JSON so that fields
 * can be missing as a terse server would leave them. Enter patches the arrival data with skills,
 * joins and targets the mirelet; Tell then sends messages, and server.Times or server.Heard show
 * what the client asked. "gar" is the request for a skill, with the slot as its first word. Unlike
 * tests that execute responses directly, these depend on real time as well as on frames, hence
 * AskedWithin and game.Until.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Input;

namespace Everglow.Client.Tests.Fight;

/// <summary>Fights in which the server refuses, or leaves out what is false.</summary>
public sealed class FightAnswerTests : OnBareServer
{
    /// <summary>
    /// These are slot numbers, and they match the keys of the skillList that Enter puts into the
    /// arrival data. Slot 0 there is the automatic attack, with ranges of 99.
    /// </summary>
    const int Regular = 1, Hold = 2, Parallel = 4, Channel = 5;
    const string Stun = """{"Cmd":"statusEffect","targetString":"p:5","status":1}""";

    public FightAnswerTests() => Enter(server);

    /// <summary>
    /// Takes the server as a parameter, which hides the field of that name, so that a test can join
    /// a second one after the first is gone.
    /// </summary>
    void Enter(BareServer server)
    {
        // Has to happen before game.Enter, which uses this text. Replace changes nothing if the
        // key is missing, so a renamed key would leave the player without these skills and raise
        // no error here.
        server.Arrival = server.Arrival.Replace("\"playerInfo\"", """
            "Actions":{"skillList":{"0":{"id":1,"act":1,"autoHRange":99,"autoVRange":99},"1":{"id":2},"2":{"id":3,"act":3},"3":{"id":4,"act":6},"4":{"id":5,"act":5},"5":{"id":6,"act":4}}},"playerInfo"
            """);
        server.Square = server.Square.Replace("\"bRed\":1", "\"bRed\":1,\"reactionType\":1");
        game.Enter();
        game.Do(() => Player.setTarget(Entity.Nearby(BareServer.Mirelet)));
    }

    static Player Player => Entity.mainPlayer!;
    static SkillSlotButton Button(int slot) => UISkillSlots.Instance!.GetSlot(slot)!;
    /// <summary>
    /// Reports success for the slot, which also ends a request that is waiting there. Single quotes
    /// in the nodes become double quotes.
    /// </summary>
    void Attack(string nodes, int slot = Regular) =>
        Tell($$"""{"Cmd":"Attack","Caster":"p:5","Slot":{{slot}},"StatusCode":1,"Wait":true,"Nodes":[{{nodes.Replace('\'', '"')}}]}""");

    /// <summary>The requests of a while, with enough real time for the answers.</summary>
    int AskedWithin(int frames, string cmd)
    {
        // Times counts from the start of the visit, so only the difference belongs to these
        // frames.
        int before = server.Times(cmd);
        for (; frames > 0; frames--)
        {
            game.Frames(1);
            Thread.Sleep(1);
        }
        return server.Times(cmd) - before;
    }

    /// <summary>A server that leaves out what is false never says that a skill has ended.</summary>
    [Theory]
    [InlineData(Regular, false, 1)]
    [InlineData(Hold, false, 1)]
    [InlineData(Parallel, false, 1)]
    [InlineData(Channel, false, 1)]
    [InlineData(Hold, true, 2)]
    [InlineData(Parallel, true, 2)]
    [InlineData(Channel, true, 2)]
    public void A_short_press_tells_the_server_once_that_a_key_is_down_and_if_the_skill_is_held_once_that_it_is_up(int slot,
        bool isAllowed, int asked)
    {
        // Echoes the slot that was asked for. A refused skill gets status 0 and should bring no
        // second request, while an allowed one that is held gets one more for the release.
        server.Answer("gar",
            words => [$$"""{"Cmd":"Attack","Caster":"p:5","Slot":{{words[0]}},"StatusCode":{{(isAllowed ? 1 : 0)}},"Error":"Not now."}"""]);
        // The key is never marked as down here, so to the client it is already up when the answer
        // arrives.
        game.Do(Button(slot).PressSkill);
        AskedWithin(100, "gar");
        Assert.Equal(asked, server.Times("gar"));
    }

    [Fact]
    public void The_name_of_rare_loot_stays_in_the_picture_and_rewards_rise_above_it()
    {
        var camera = Camera.Main!;
        // The left edge is the camera's centre minus half the picture's width: with a centre of 0,
        // a size of 5 and an aspect of 1.6 it lies at -8, and the player is put at -5. It is
        // computed at each call because the camera may have moved.
        float Edge() => camera.Transform.WorldPosition.X - camera.Size * camera.Aspect;
        game.Do(() => Player.eGO!.Transform.WorldPosition = Player.eGO.Transform.WorldPosition with { X = Edge() + 3 });
        TellAndWait("""
            {"Cmd":"rewardPlayer","Exp":{"val":12},"monMapID":-1,"showDropWindow":true,"items":[{"ID":1,"Name":"The Long Axe of Uncle Bartholomew","Rarity":30,"Quantity":1}]}
            """);
        var name = Scenes.First<CombatLootHoverInfo>()!.label;
        Assert.True(name.Bounds.Min.X > Edge(), "the name is cut");
        Assert.True(Scenes.First<BattleTextBouncer>()!.Transform.WorldPosition.Y > name.Bounds.Max.Y, "the reward lies over the name");
    }

    [Fact]
    public void A_server_that_refuses_the_automatic_attack_is_not_asked_again_in_every_frame()
    {
        // Neither slot nor status is given, so the refusal has to be recognised without them.
        server.Answer("gar", words => [$$"""{"Cmd":"Attack","Caster":"p:5","Error":"Not here."}"""]);
        Tell("""{"Cmd":"ChangeState","unm":"Rowan","State":2}""");
        // A second attempt proves that the client does go on trying; the 100 frames after it may
        // hold five at most, where one per frame would make about a hundred.
        game.Until(() => server.Times("gar") > 1, "another attempt");
        Assert.InRange(AskedWithin(100, "gar"), 0, 5);
    }

    [Fact]
    public void A_held_skill_pressed_during_another_request_begins_as_soon_as_that_has_ended_unless_its_key_is_up()
    {
        foreach (bool isDown in new[] { true, false })
        {
            // Occupies the client with a request, so the held skill pressed next has to wait.
            game.Do(Button(Regular).PressSkill);
            game.Do(() => InputManager.SetKeyDownMap(Hold, true));
            game.Do(Button(Hold).PressSkill);
            if (!isDown) game.Do(() => InputManager.SetKeyDownMap(Hold, false));
            // Counts only requests for slot 2, the held skill, since the regular one sends "gar"
            // too.
            int before = server.Heard.Count(static one => one is ("gar", ["2", ..]));
            Attack("");
            AskedWithin(5, "gar");
            Assert.Equal(isDown ? 1 : 0, server.Heard.Count(static one => one is ("gar", ["2", ..])) - before);
            // Ends the held skill, so that the second round begins with nothing pending.
            Attack("", Hold);
        }
    }

    [Theory]
    [InlineData(""" "PlayerDeath","userID":5 """)]
    [InlineData(""" "entityDeath","targetString":"p:5" """)]
    [InlineData(""" "ChangeState","unm":"Rowan" """)]
    public void However_a_death_is_told_the_player_can_respawn_and_is_moved_only_once(string death)
    {
        // Each case supplies the command and its fields. ChangeState comes without a state, which
        // must be read as death.
        Tell($$"""{"Cmd":{{death}}}""");
        game.Until(() => Scenes.Find("UIRespawn(Clone)") != null, "the way back");
        int moves = server.Times("moveToCell");
        // The respawn is told twice, yet the second answer must not cause another move; hence
        // moves + 1 below.
        for (int answers = 0; answers < 2; answers++) Tell("""{"Cmd":"playerRes","unm":"Rowan","HP":300,"MaxHP":300}""");
        game.Until(() => InputManager.InputEnabled && server.Times("moveToCell") > moves, "the respawn");
        Assert.Equal((Entity.State.Alive, moves + 1), (Player.currentState, server.Times("moveToCell")));
    }

    [Fact]
    public void Who_is_alive_after_all_does_not_die_of_older_news()
    {
        Tell("""{"Cmd":"ChangeState","unm":"Rowan"}""", """{"Cmd":"ChangeState","unm":"Rowan","State":1}""");
        // A death may be shown late, so the test waits long enough for the older message to take
        // effect if it still could.
        game.Frames(300);
        Assert.Equal((Entity.State.Alive, false, false),
            (Player.currentState, Player.IsDefeated, Scenes.Find("UIRespawn(Clone)").IsAlive()));
    }

    [Theory]
    [InlineData(Stun, "You are stunned!", false)]
    [InlineData(Stun, "You are stunned!", true)]
    [InlineData("""{"Cmd":"entityDeath","targetString":"p:5"}""", null, false)]
    public void Who_cannot_move_does_not_run_to_his_target(string blow, string? told, bool isTargetClicked)
    {
        // Shrinks the reach from 99 to 1, so the target is too far away and the player would
        // normally run to it.
        Button(0).sk!.AutoHRange = 1;
        Tell(blow);
        game.Do(isTargetClicked ? Player.target!.eGO!.GetBelow<Targetable>()!.ClickMe : Button(0).PressSkill);
        // The count is not used; the call only gives a wrong request time to reach the server.
        AskedWithin(10, "startCharge");
        Assert.False(server.HasHeard("startCharge") || server.HasHeard("gar"));
        // Yields null when no message is on the screen, which is what the case of death expects.
        Assert.Equal(told, Scenes.Find("QuestRewardText(Clone)")?.GetBelow<TextLabel>(true)?.Text);
    }

    [Fact]
    public void What_a_lost_connection_has_cut_off_blocks_nothing_in_the_next_visit()
    {
        game.Expect("Connection reset");
        game.Do(() => InputManager.SetKeyDownMap(Hold, true));
        game.Do(Button(Hold).PressSkill);
        // The looping pose and the manual release keep the player blocked until something ends
        // them, and this server never does.
        Tell("""{"Cmd":"Attack","Caster":"p:5","Slot":2,"StatusCode":1,"Nodes":[{"Name":"Restrict","Movement":true,"Skills":true,"Animation":"Castcharge","ReleaseMode":"Manual"},{"Name":"PlayerAnimation","Animation":"Castcharge","Priority":"Looping"}]}""");
        game.Until(() => Player.isSkillBlocked, "the player to brace");
        server.Dispose();
        game.Until(() => GameRun.State != "Game", "the end of the visit");
        // The key comes up only after the visit has ended, so no release can tidy up the block;
        // leaving the game has to do it.
        game.Do(() => InputManager.SetKeyDownMap(Hold, false));
        using var next = new BareServer(game);
        Enter(next);
        game.Do(Button(Regular).PressSkill);
        game.Until(() => next.HasHeard("gar"), "the next skill");
        Assert.False(Player.isMovementBlocked);
    }

    [Fact]
    public void A_disabled_skill_does_not_disable_the_one_that_takes_its_place()
    {
        Attack("{'Name':'DisableSkill','Slot':1,'Disabled':true}");
        Assert.True(Button(Regular).blockerImage!.IsActive);
        // The blocker belongs to the skill and not to the slot, so it must go when skill 77 moves
        // in, without a message that enables the slot.
        Attack("{'Name':'SwapSkill','Slot':1,'Skill':{'id':77}}");
        Assert.False(Button(Regular).blockerImage!.IsActive);
    }
}
