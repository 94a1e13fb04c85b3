/*
 * Plays a running game with pretended keys, mouse and touches and checks three things: where the
 * player stands, which animation is current, and which movement requests go out. The constructor
 * enters the world and then listens to outgoing requests, so each test starts with a player in
 * town and a listener that keeps movement lines only. Input takes effect as frames run, so a test
 * presses, lets frames pass, and only then reads the result. Tests that count requests let the
 * game settle and clear the list first, because setting up may send requests too.
 */
using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Entities;

/// <summary>The player walks in the town, and the server is told.</summary>
public sealed class WalkingTests : IDisposable
{
    readonly GameRun run = new();
    /// <summary>
    /// Movement requests in the order they were sent, so the first is a start and the last a stop
    /// when a test covers one walk.
    /// </summary>
    readonly List<string> sent = [];

    public WalkingTests()
    {
        run.Enter();
        // Listening begins after entry, so requests sent while entering are not gathered.
        Tellum.RawRequestSent.Add(Hear);
    }

    public void Dispose()
    {
        // The signal is static and would keep this object and go on calling it after the test. It
        // is let go before the run ends, so closing adds nothing to the list.
        Tellum.RawRequestSent.Remove(Hear);
        run.Dispose();
    }

    void Hear(string line)
    {
        // The quotes are part of the match, so a longer word that merely contains these letters
        // does not count.
        if (line.Contains("\"mv\"")) sent.Add(line);
    }

    static Animator Figure => Entity.mainPlayer!.avt!.getAnimator()!;
    /// <summary>
    /// World coordinates, whereas setLocalPosition takes coordinates relative to the parent. A
    /// Vector3 is a value, so a Place kept in a variable stays as it was while the player moves on.
    /// </summary>
    static Vector3 Place => Entity.mainPlayer!.eGO!.Transform.WorldPosition;

    /// <summary>
    /// Takes two frames more than asked for, so that the release has been handled, and a stop
    /// reported, before the caller checks anything.
    /// </summary>
    void Hold(string key, int frames)
    {
        FakeDevices.Press(key);
        run.Frames(frames);
        FakeDevices.Release(key);
        run.Frames(2);
    }

    /// <summary>
    /// Takes a point in the world and finds its place on the screen through the main camera. Press
    /// and release each get a frame of their own; without one between them the button would be up
    /// again before the game looked.
    /// </summary>
    void Click(float x, float y)
    {
        var at = Camera.Main!.WorldToScreen(new(x, y, 0));
        FakeDevices.Move(new(at.X, at.Y));
        FakeDevices.Press("<Mouse>/leftButton");
        run.Frames(1);
        FakeDevices.Release("<Mouse>/leftButton");
        run.Frames(1);
    }

    [Fact]
    public void Walking_with_keys_reports_start_turn_and_stop()
    {
        run.Frames(60);
        sent.Clear();
        var from = Place;
        // The second key joins while the first is still down, which makes the turn: s is held for
        // ten frames and a for the last five, hence the larger distance expected in Y.
        FakeDevices.Press("s");
        run.Frames(5);
        FakeDevices.Press("a");
        run.Frames(5);
        FakeDevices.Release("a");
        // Both keys go up with no frame between them, so this is one stop and not another turn.
        // That makes three requests: start, turn, stop.
        FakeDevices.Release("s");
        run.Frames(20);
        Assert.Equal(3, sent.Count);
        Assert.True(Place.Y < from.Y - 0.5f && Place.X < from.X - 0.2f);
        // The start carries 0 and -1, a walk straight down, and the stop carries 0 and 0.
        Assert.Contains("\"0\",\"-1\",\"1\"", sent[0]);
        Assert.Contains("\"0\",\"0\",\"-1\"", sent[2]);
    }

    [Fact]
    public void A_wall_stops_the_player_who_can_then_walk_away_by_a_click()
    {
        // Far more frames than the way needs; the narrow range below is where the wall holds the
        // player.
        Hold("w", 200);
        Assert.InRange(Place.Y, -1.9f, -1.7f);
        Click(12, -7);
        run.Frames(200);
        Assert.Equal(12, Place.X, 0.1f);
        Assert.Equal(-7, Place.Y, 0.1f);
    }

    [Fact]
    public void Whoever_has_walked_to_a_point_can_walk_on_the_same_way()
    {
        var me = Entity.mainPlayer!;
        // The target moves by 0.137 each time, from -9 to about -6.4, so the arrival is tried at
        // twenty different fractions of a unit.
        for (int i = 0; i < 20; i++)
        {
            run.Do(() =>
            {
                // Place and target are set in one go, so no frame runs with the new place and an
                // old target.
                me.setLocalPosition(-12, -12);
                me.moveUpdater!.targetPosition = new(-9 + 0.137f * i, -12, 0);
            });
            run.Frames(40);
            var from = Place;
            // The key leads to the right, the same way as the walk that has just ended.
            Hold("d", 10);
            Assert.True(Place.X > from.X + 0.5f, $"{i}: {from} {Place}");
        }
    }

    [Fact]
    public void A_straight_walk_is_reported_now_and_then_and_standing_is_not()
    {
        run.Frames(60);
        sent.Clear();
        run.Frames(200);
        Assert.Empty(sent);
        Hold("d", 90);
        Assert.InRange(sent.Count, 4, 5);               // start, stop, and two or three in nearly two seconds
        sent.Clear();
        run.Frames(200);
        Assert.Empty(sent);
    }

    [Fact]
    public void A_player_who_pushes_against_a_wall_stands_still_and_sends_nothing()
    {
        Hold("w", 150);
        FakeDevices.Press("w");
        // The press itself may still cause a report; only what follows these frames has to be
        // silent.
        run.Frames(30);
        sent.Clear();
        var seen = new HashSet<string>();
        for (int i = 0; i < 150; i++)
        {
            run.Frames(1);
            seen.Add(Figure.Current.Name);
        }
        Assert.Empty(sent);
        Assert.Single(seen, "Idle");
        // A direction along the wall is free.
        var from = Place;
        FakeDevices.Press("a");
        run.Frames(30);
        FakeDevices.Release("a");
        FakeDevices.Release("w");
        Assert.True(Place.X < from.X - 1);
        // And so is the way back.
        Hold("w", 30);
        // The player is lifted away from the wall, and the key that was blocked a moment ago must
        // move him again.
        run.Do(() => Entity.mainPlayer!.setLocalPosition(-7, -12));
        from = Place;
        Hold("w", 10);
        Assert.True(Place.Y > from.Y + 1);
    }

    [Fact]
    public void Who_pushes_against_a_gate_walks_on_when_it_opens()
    {
        var gate = new SceneObject("gate", Entity.mainPlayer!.eGO!.Transform.Parent);
        run.Do(() =>
        {
            // The gate stands to the left and is much taller than wide, so a walk to the left
            // meets its flat side and does not slip round an end.
            gate.Transform.WorldPosition = Place + new Vector3(-3, 0, 0);
            gate.Add<BoxCollider>().Size = new(1, 9);
            gate.Add<MapBlocker>();
        });
        FakeDevices.Press("a");
        run.Frames(60);
        var from = Place;
        // The key stays down all the while: the walk has to go on without a new press.
        run.Do(() => gate.IsActive = false);
        run.Frames(30);
        FakeDevices.Release("a");
        Assert.True(Place.X < from.X - 2, $"{from} {Place}");
    }

    [Fact]
    public void Typing_stops_the_player_although_a_key_is_down()
    {
        FakeDevices.Press("a");
        run.Frames(20);
        var field = Scenes.First<TextInput>()!;
        run.Do(field.Activate);
        // The field gets one frame to take over the keyboard before the place is noted, and the
        // small tolerance allows for a last step.
        run.Frames(1);
        var from = Place;
        run.Frames(30);
        Assert.True(Vector3.Distance(from, Place) < 0.2f, $"{from} {Place}");
        // The key goes up before the field is left; otherwise it would count as held again and the
        // player would rightly walk.
        FakeDevices.Release("a");
        run.Do(field.Deactivate);
        run.Frames(30);
        Assert.True(Vector3.Distance(from, Place) < 0.2f);
    }

    [Fact]
    public void A_key_overrides_the_held_mouse_until_the_next_press()
    {
        var at = Camera.Main!.WorldToScreen(new(13, -9, 0));
        FakeDevices.Move(new(at.X, at.Y));
        FakeDevices.Press("<Mouse>/leftButton");
        run.Frames(10);
        var from = Place;
        // The mouse points to the right and its button stays down, so a step to the left can only
        // come from the key.
        FakeDevices.Press("a");
        run.Frames(10);
        Assert.True(Place.X < from.X - 0.5f);
        FakeDevices.Release("a");
        run.Frames(5);
        from = Place;
        // The button is still down here, yet the player must not resume the walk to the pointer.
        run.Frames(30);
        Assert.True(Vector3.Distance(from, Place) < 0.1f);
        FakeDevices.Release("<Mouse>/leftButton");
        // A new press gives the mouse its say again. The distance is measured from where he
        // stopped.
        Click(13, -9);
        run.Frames(30);
        Assert.True(Place.X > from.X + 1);
    }

    [Fact]
    public void One_press_is_one_jump_however_late_the_servers_echo_comes()
    {
        run.Trouble("delay=900");
        int jumps = 0;
        string last = "";
        FakeDevices.Press("space");
        for (int i = 0; i < 150; i++)
        {
            run.Frames(1);
            // Frames alone can run faster than the clock. With 150 pauses of 10 ms the loop lasts
            // at least 1.5 seconds, which leaves a late echo time to arrive while the animation is
            // still watched.
            Thread.Sleep(10);
            if (i == 5) FakeDevices.Release("space");
            // Only the change into the jump counts, so a jump that lasts many frames is one, and
            // one that an echo started again after its end would be a second.
            if (Figure.Current.Name == "Em_Jump" && last != "Em_Jump") jumps++;
            last = Figure.Current.Name;
        }
        Assert.Equal(1, jumps);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_blocked_player_stands_still_and_sends_nothing_whatever_key_is_down(bool stunned)
    {
        var me = Entity.mainPlayer!;
        FakeDevices.Press("a");
        // The player is already walking when he is blocked, and the key stays down until the end.
        run.Frames(20);
        run.Do(() =>
        {
            if (stunned) new StatusEffect { targetString = me.TargetString, status = StatusEffects.Stun }.Execute();
            else me.isMovementBlocked = true;
        });
        // The stop may be reported in these frames; the silence is demanded only after them.
        run.Frames(3);
        sent.Clear();
        var from = Place;
        run.Frames(50);
        Assert.Empty(sent);
        Assert.True(Vector3.Distance(from, Place) < 0.1f);
        // He walks on as soon as nothing blocks him.
        run.Do(() => (me.isStunned, me.isMovementBlocked) = (false, false));
        run.Frames(20);
        FakeDevices.Release("a");
        Assert.True(Place.X < from.X - 1);
    }

    void StandBeforeTheFountain() => run.Do(static () =>
    {
        var me = Entity.mainPlayer!;
        // The spot is given in world coordinates and turned into the parent's, which
        // setLocalPosition expects.
        var at = me.eGO!.Transform.Parent!.ToLocal(new(-6, -5.6f));
        me.setLocalPosition(at.X, at.Y);
    });

    [Fact]
    public void Whoever_walks_into_a_fountain_goes_round_it()
    {
        StandBeforeTheFountain();
        Hold("d", 80);
        // From -6 to beyond 4 with only the right key held, so the way round is found without the
        // player steering up or down.
        Assert.True(Entity.mainPlayer!.eGO!.Transform.WorldPosition.X > 4);
    }

    [Fact]
    public void Holding_the_mouse_behind_a_wall_neither_floods_the_server_nor_makes_the_figure_flicker()
    {
        StandBeforeTheFountain();
        run.Do(static () =>
        {
            var wall = new SceneObject("wall", Entity.mainPlayer!.eGO!.Transform.Parent);
            // The wall is 2 to the right of the player, on the straight line to the pointer at 9.
            wall.Transform.WorldPosition = new(-4, -5.6f, 0);
            wall.Add<BoxCollider>().Size = new(1, 5);
            wall.Add<MapBlocker>();
        });
        var beyond = Camera.Main!.WorldToScreen(new(9, -5.6f, 0));
        FakeDevices.Move(new(beyond.X, beyond.Y));
        FakeDevices.Press("<Mouse>/leftButton");
        run.Frames(40);
        sent.Clear();
        var seen = new List<string>();
        for (int i = 0; i < 150; i++)
        {
            run.Frames(1);
            // A name is added only when it differs from the one before. A figure that flickers
            // from Idle to walking and back would list Idle twice and fail.
            if (seen.Count == 0 || seen[^1] != Figure.Current.Name) seen.Add(Figure.Current.Name);
        }
        FakeDevices.Release("<Mouse>/leftButton");
        Assert.Empty(sent);
        Assert.Single(seen, "Idle");
    }

    [Fact]
    public void A_jump_ends_an_emote_and_a_walk_to_a_point()
    {
        Click(12, -9);
        run.Frames(10);
        // The jump comes while the walk to the clicked point is under way, and the place is noted
        // once it has begun.
        Hold("space", 2);
        var from = Place;
        run.Frames(50);
        Assert.True(Vector3.Distance(from, Place) < 0.2f, $"{from} {Place}");
        run.Do(() => Entity.mainPlayer!.doEmote("Em_Dance", false));
        run.Frames(5);
        Assert.Equal("Em_Dance", Figure.Current.Name);
        Hold("space", 2);
        Assert.Equal("Em_Jump", Figure.Current.Name);
        run.Frames(60);
        // After the jump the figure rests; it does not go back to the dance.
        Assert.Equal("Idle", Figure.Current.Name);
    }

    [Fact]
    public void The_figure_moves_within_fifty_milliseconds_of_the_key_press_on_a_slow_connection()
    {
        run.Trouble("delay=200");
        run.Frames(5);
        var from = Place;
        FakeDevices.Press("a");
        // Three frames of a sixtieth of a second make the fifty milliseconds. The host is driven
        // directly because the length of the frame matters here.
        for (int i = 0; i < 3; i++) run.Host.RunFrame(1 / 60f);
        Assert.True(Place.X < from.X);
        // The figure faces left when its X scale is negative, so the turn must be as prompt as the
        // step.
        Assert.Equal(-1, MathF.Sign(Entity.mainPlayer!.eGO!.Transform.Scale.X));
        FakeDevices.Release("a");
        run.Frames(2);
    }

    [Fact]
    public void On_maps_with_geometry_the_position_of_the_feet_is_reported_and_their_idle_animation_is_not()
    {
        run.Do(() => new ResponseMapGeometry { hasGeometry = true }.Execute());
        run.Frames(60);
        sent.Clear();
        run.Frames(300);
        Assert.Empty(sent);
        Hold("a", 10);
        run.Frames(60);
        // One start and one stop; the last one is taken apart below.
        Assert.Equal(2, sent.Count);
        var told = JObject.Parse(sent[^1])["Params"]!.Select(static value => (string)value!).ToList();
        Assert.Equal(7, told.Count);
        Assert.Equal("-1", told[6]);
        // Words 0 and 1 are compared with words 4 and 5, which need only be within half a unit of
        // them.
        Assert.Equal(float.Parse(told[0]), float.Parse(told[4]), 0.5f);
        Assert.Equal(float.Parse(told[1]), float.Parse(told[5]), 0.5f);
    }

    [Fact]
    public void After_an_unknown_cell_the_players_movement_is_still_reported()
    {
        run.Do(() => new ResponseCellJoin { Frame = "Nowhere", Pad = "Spawn", isGoTo = true, x = 2, y = -10 }.Execute());
        run.Frames(5);
        sent.Clear();
        Hold("a", 10);
        // Start and stop are both told although the join named a place that is not known.
        Assert.Equal(2, sent.Count);
    }

    [Theory]
    [InlineData(false, 0, true)]
    [InlineData(false, 40, false)]
    [InlineData(true, 0, false)]
    public void A_tap_on_the_chat_reaches_the_ground_unless_it_drags_or_hits_a_name(bool isOnName, float dragged, bool walks)
    {
        var chat = UIChat.Instance!;
        run.Do(static () =>
        {
            for (int i = 0; i < 20; i++) new ResponseChat("Good evening", "Wrennaaaaaaa", "zone").Execute();
        });
        run.Frames(2);
        var log = ((UiRect)chat.scrollRect.Transform).AreaOnScreen();
        var (from, at) = (Place, isOnName ? log.Center with { X = log.Min.X + 50 } : log.Center);
        // Checks the setup itself: the long name must lie under the point near the left edge, and
        // no name under the centre.
        Assert.Equal(isOnName, chat.NameAt(at) != null);
        FakeDevices.Touch(1, at, true);
        run.Frames(1);
        // The same finger reports again, moved by 40 or not at all, and only a real move may count
        // as dragging.
        FakeDevices.Touch(1, at + new Vector2(dragged, 0), true);
        run.Frames(1);
        Assert.Equal(dragged > 0, DragClickWalk.IsDraggingScroll);
        FakeDevices.Touch(1, at + new Vector2(dragged, 0), false);
        run.Frames(30);
        Assert.Equal(walks, Place != from);
        // The mark is static, so one left standing after the finger is up would reach into later
        // touches.
        Assert.False(DragClickWalk.IsDraggingScroll);
    }

    [Fact]
    public void A_click_on_an_entity_targets_it_and_walks_nowhere()
    {
        var (from, other) = (Place, Scenes.Find("m:1")!.Transform.WorldPosition);
        Click(other.X, other.Y + 2);
        run.Frames(30);
        Assert.Equal("m:1", Entity.mainPlayer!.target?.TargetString);
        // Compared without tolerance: not even a first small step is allowed.
        Assert.Equal(from, Place);
    }
}
