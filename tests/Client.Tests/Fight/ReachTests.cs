/*
 * Plays skill requests and attack messages into a running scene and checks where the bodies end up
 * and which lines go out to the server. The constructor turns the map's geometry on, and each test
 * works through the one arena that the class owns and disposes. State is changed inside
 * arena.Run.Do, time passes in Run.Frames or Run.Until, and replies collect in arena.Sent. Ask
 * delivers a request; Told waits for the reply, returns its parameters and empties the list, so a
 * test must take all it needs from one reply before it calls Told again.
 */
using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Fight;

/// <summary>Which targets a skill reaches, and what the server is told, between the real walls of the town.</summary>
public sealed class ReachTests : IDisposable
{
    readonly Arena arena = new();

    public ReachTests() => arena.Run.Do(static () => new ResponseMapGeometry { hasGeometry = true }.Execute());

    public void Dispose() => arena.Dispose();

    Monster Foe => arena.Foe;
    static Player Player => Arena.Player;

    /// <summary>
    /// Each single quote becomes a double one before parsing, so no value in a request may hold an
    /// apostrophe. The context "c1" comes back as the second parameter of a reply.
    /// </summary>
    void Ask(string request, ReturnTypes type = ReturnTypes.auto) =>
        arena.Run.Do(() => new ResponseAttackInput { Caster = Player.TargetString, ContextId = "c1", ReturnType = type,
            Response = JObject.Parse(request.Replace('\'', '"')) }.Execute());

    /// <summary>The parameters of the last request of that kind.</summary>
    List<string> Told(string command, string? about = null)
    {
        string? line = null;
        // The condition stores the line it finds, so the newest match is parsed once the wait
        // ends.
        arena.Run.Until(() =>
            (line = arena.Sent.FindLast(line => line.Contains($"\"{command}\"") && (about == null || line.Contains(about)))) != null,
            $"\"{command}\" {about}");
        // Without this, a later call could match the same old line and return before the new reply
        // exists.
        arena.Sent.Clear();
        return [.. JObject.Parse(line!)["Params"]!.Select(static word => (string)word!)];
    }

    static float Number(string word) => float.Parse(word);

    /// <summary>The left end of the fountain in the town square, with the player and the monster in front of it.</summary>
    float StandBeforeTheFountain()
    {
        var basin = Scenes.Find("Basin")!.Get<Collider>()!.Bounds;
        arena.Run.Do(() =>
        {
            // The bounds are in world units but setLocalPosition takes local ones, so both points
            // are converted through the player's parent.
            var ground = Player.eGO!.Transform.Parent!;
            // The player stands 5 units left of the edge and the monster 2.5, so a move to the
            // right leads both towards the wall.
            var own = ground.ToLocal(new(basin.X - 5, basin.Center.Y));
            var other = ground.ToLocal(new(basin.X - 2.5f, basin.Center.Y));
            Player.setLocalPosition(own.X, own.Y);
            Foe.setLocalPosition(other.X, other.Y);
            Player.direction = Entity.Direction.Right;
        });
        arena.Run.Frames(5);
        return basin.X;
    }

    /// <summary>
    /// The first case names a target that is not found and expects the cancel word; the others
    /// expect "true".
    /// </summary>
    [Theory]
    [InlineData("'Name':'DashToTarget','Target':'m:4711'", CombatPlayer.CANCEL_INPUT)]
    [InlineData("'Name':'DashToTarget','Target':'m:900','OffsetX':9,'forceMovement':false", "true")]
    [InlineData("'Name':'DashToTarget','Target':'m:900','OffsetX':1", "true")]
    [InlineData("'Name':'Dash','OffsetX':3", "true")]
    public void A_dash_is_answered_once_however_the_server_asks(string dash, string answer)
    {
        foreach (var type in Enum.GetValues<ReturnTypes>())
        {
            // Replies to the previous return type must go first, because Assert.Single below fails
            // on two replies as well as on none.
            arena.Sent.Clear();
            Ask($"{{'slot':1,'Duration':100,{dash}}}", type);
            arena.Run.Frames(20);
            Assert.EndsWith($"\"{answer}\"]}}", Assert.Single(arena.Sent, static line => line.Contains("\"gai\"")));
        }
    }

    /// <summary>
    /// In the third case the player walked right but faces left, and leaps right: facing decides,
    /// not the last walk. In the fourth he fights and leaps left although he also faces left, so
    /// facing no longer decides.
    /// </summary>
    [Theory, InlineData(1, 1, false, -1), InlineData(-1, -1, false, 1), InlineData(1, -1, false, 1), InlineData(-1, -1, true, -1)]
    public void A_leap_backwards_leads_away_from_the_enemy_or_from_where_the_player_looks(int walked, int faces, bool fights, int leaps)
    {
        arena.Run.Do(() =>
        {
            var control = Player.eGO!.Get<MovementController>()!;
            // The control is pushed and let go before the facing is set, so that the two can
            // differ.
            control.Direction = new(walked, 0);
            control.Direction = default;
            Player.direction = faces > 0 ? Entity.Direction.Right : Entity.Direction.Left;
            if (fights) Player.currentState = Entity.State.Combat;
        });
        float before = Player.eGO!.Transform.WorldPosition.X;
        Ask("{'Name':'Dash','slot':1,'OffsetX':-4,'Duration':200}", ReturnTypes.manual);
        Told("gai");
        Assert.Equal(leaps, MathF.Sign(Player.eGO.Transform.WorldPosition.X - before));
    }

    [Fact]
    public void Walls_stop_pushed_targets_and_dashing_players()
    {
        float wall = StandBeforeTheFountain(), before = Foe.eGO!.Transform.WorldPosition.X;
        arena.Attack("[{'Name':'MoveTargets','Targets':'m:900','OffsetX':14,'Duration':300}]");
        var moved = Told("mvtgt");
        // A free push of 14 from 2.5 before the wall would end far behind it. The monster must
        // move at least 0.7 yet stop at least 0.4 short of the edge.
        Assert.InRange(Foe.eGO.Transform.WorldPosition.X, before + 0.7f, wall - 0.4f);
        var feet = Foe.GetFootprintLocalPosition();
        Assert.Equal("m:900", moved[0]);
        // The server is told the local position of the footprint, and exactly that, not the world
        // position checked above.
        Assert.Equal((feet.X, feet.Y), (Number(moved[1]), Number(moved[2])));

        Ask("{'Name':'Dash','slot':1,'OffsetX':14,'Duration':300}", ReturnTypes.manual);
        Assert.Equal(["1", "c1", "Dash", "true"], Told("gai"));
        // From 5 units before the wall, 14 would lead 9 beyond it; the player must end at most 1.5
        // short of the edge and never past it.
        Assert.InRange(Player.eGO!.Transform.WorldPosition.X, wall - 1.5f, wall - 0.01f);
    }

    [Fact]
    public void The_server_gets_hitboxes_and_charge_positions_to_check()
    {
        StandBeforeTheFountain();
        Ask("{'Name':'Hitbox','slot':2,'X':3,'Y':1,'Width':8,'Height':4}");
        var box = Told("gai", "Hitbox");
        // "hb" parts the targets hit from the caster and the box. If it is missing, the index is
        // -1 and the slices below throw.
        int mark = box.IndexOf("hb");
        Assert.Equal(["2", "c1", "Hitbox"], box[..3]);
        Assert.Contains("m:900", box[3..mark]);
        Assert.DoesNotContain(Player.TargetString, box[3..mark]);
        Assert.Equal(Player.TargetString, box[mark + 1]);
        // The four numbers are read as an offset from the player's feet and half extents: offset 3
        // with half width 4 would span -1 to 7.
        var sides = box[(mark + 2)..].ConvertAll(Number);
        var feet = Player.GetFootprintLocalPosition();
        var other = Foe.GetFootprintLocalPosition();
        Assert.InRange(other.X, feet.X + sides[0] - sides[2], feet.X + sides[0] + sides[2]);
        Assert.InRange(other.Y, feet.Y + sides[1] - sides[3], feet.Y + sides[1] + sides[3]);

        // At 12 units the monster is far outside the requested range of 2, so the player has to
        // run first.
        arena.Run.Do(() => Foe.setLocalPosition(Player.getPosition().X - 12, Player.getPosition().Y));
        Ask("{'Name':'Range','slot':1,'mode':'validate','type':'Hostile','target':'m:900','hrange':2,'vrange':1.5,'charge':true}");
        // The list was emptied by Told, so this proves that no reply goes out before the run.
        Assert.DoesNotContain(arena.Sent, line => line.Contains("\"gai\""));
        var run = Told("gai", "Range");
        Assert.Equal(["1", "c1", "Range", "validate", "true", "m:900"], run[..6]);
        Assert.Equal(16, run.Count);
        // The extra 0.1 allows for a stop slightly outside the requested 2.
        Assert.True(Combat.isTargetInRange(Player, Foe, 2.1f, 1.5f));
        Assert.Equal((2, 1.5f), (Number(run[10]), Number(run[11])));
    }

    /// <summary>The friend is there already, or comes at the same moment, which the player learns only after his own arrival.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Friends_at_one_enemy_stand_beside_each_other(bool isLate)
    {
        var friend = Entity.AllPlayers()
            .First(static it => !it.isMainPlayer && it.inSameFrame() && it.eGO?.Get<RemoteMovementController>() != null);
        Vector3 place = default;
        // It reads place when called, so it may run only after the destination is computed below.
        void Come() => arena.Run.Do(() => friend.setLocalPosition(place.X, place.Y));
        arena.Run.Do(() =>
        {
            Player.ID = int.MaxValue;
            Player.setLocalPosition(-25, -9);
            Foe.setLocalPosition(-13, -9);
            // The friend gets the very spot computed for the player's charge, so without a
            // correction both would stand on one point.
            place = ChargeRun.ComputeChargeDestination(Player, Foe, 3, 1.5f, false);
        });
        if (!isLate) Come();
        Ask("{'Name':'Range','slot':1,'mode':'validate','type':'Hostile','target':'m:900','hrange':3,'vrange':1.5,'charge':true}");
        Told("gai", "Range");
        // Told has already returned, so the player's arrival has been reported before the friend
        // appears.
        if (isLate) Come();
        arena.Attack("[]");
        arena.Run.Frames(60);
        // Moving aside must leave at least 1.8 between the two, and the line below demands that
        // the enemy is still in reach.
        Assert.InRange(Vector2.Distance(friend.getPosition(), Player.getPosition()), 1.8f, 8);
        Assert.True(Combat.isTargetInRange(Player, Foe, 3, 1.5f));
    }

    [Fact]
    public void A_dashing_player_is_not_pulled_back()
    {
        var other = Entity.AllPlayers()
            .First(static it => !it.isMainPlayer && it.inSameFrame() && it.eGO?.Get<RemoteMovementController>() != null);
        float start = 0;
        arena.Run.Do(() =>
        {
            start = other.getPosition().X;
            other.direction = Entity.Direction.Right;
            Arena.Say("[{'Name':'Dash','OffsetX':6,'Duration':300}]", caster: other.TargetString);
        });
        // Three frames leave the dash of 300 still under way when the old position comes in.
        arena.Run.Frames(3);
        // A movement report from during the dash arrives late.
        arena.Run.Do(() =>
            new ResponseMovement { PlayerID = other.ID, position = new(start, other.getPosition().Y), direction = new() }.Execute());
        float last = start;
        // Each frame may only keep or raise X. If the dash never began, the loop is skipped, last
        // stays at start and the range check below fails.
        while (other.isDashing)
        {
            arena.Run.Frames(1);
            Assert.True(other.getPosition().X >= last, "it went back");
            last = other.getPosition().X;
        }
        Assert.InRange(last, start + 4, start + 9);
    }
}
