using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Physics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Client.Tests.Entities;

/// <summary>Where entities can stand, and where they arrive.</summary>
public sealed class ArrivalTests
{
    static void Put<T>(float x, float y, float width, float height) where T : Component, new()
    {
        var it = new SceneObject(typeof(T).Name);
        it.Transform.Position = new(x, y, 0);
        it.Add<BoxCollider>().Size = new(width, height);
        it.Add<T>();
    }

    [Theory]
    [InlineData(3, -2, 3, -2)]              // free ground
    [InlineData(3, 9, 3, 0)]                // a wall above it
    [InlineData(-30, 9, -10, 0)]            // around a corner
    [InlineData(0, -5, 0, -6.5f)]           // an object in the middle: on the side that the player comes from
    [InlineData(0.6f, -4.4f, 1.5f, -4.9f)]   // its upper part: not behind it, where the object would hide him
    public void The_nearest_free_position_is_found(float x, float y, float wantedX, float wantedY)
    {
        var host = new Host(HostOptions.Headless);
        Put<ClickableWalk>(0, -5, 20, 10);
        Put<MapBlocker>(0, -5, 2, 2);
        host.RunFrame(0.02f);
        Assert.True(FreeGround.TryFind(new(x, y), new(0, -9), out var place));
        Assert.True(Vector2.Distance(new(wantedX, wantedY), place) < 0.51f, $"{place}");
        Assert.False(Blockers.Cover(place));
    }

    [Fact]
    public void Without_ground_no_position_is_found()
    {
        _ = new Host(HostOptions.Headless);
        Assert.False(FreeGround.TryFind(default, default, out _));
    }

    [Theory]
    [InlineData(60)]
    [InlineData(1e9f)]
    public void The_way_round_a_wall_is_found_at_once_however_wide_the_ground(float width)
    {
        var host = new Host(HostOptions.Headless);
        Put<ClickableWalk>(0, 0, width, width);
        Put<MapBlocker>(0, 0, 2, 10);
        Put<MapGoToCell>(10, 0, 1, 1);
        host.RunFrame(0.02f);
        var corner = FreeGround.FindCorner(new(-5, 0), new(10, 0), Scenes.First<MapGoToCell>()!.Object.Get<Collider>()!);
        Assert.InRange(MathF.Abs(corner.Y), 5, 12);
    }

    [Fact]
    public void Players_arrive_apart_and_the_server_is_told_where()
    {
        using var run = new GameRun();
        run.Enter();
        var (area, me) = (Area.currentArea!, Entity.mainPlayer!);
        var pad = Game.getEntityContainer().Transform.ToLocal(Flat(area.GetSpawnPad(me.Frame!, "Spawn")!.WorldPosition));
        var others = area.allEntities.Where(other => other != me && other.Frame == me.Frame)
            .OrderBy(static other => other is not Player).ToList();
        Assert.NotEmpty(others);
        others[0].storePosition(pad.X, pad.Y);
        var sent = new List<string>();
        Action<string> hear = line => { if (line.Contains("\"mv\"")) sent.Add(line); };
        Tellum.RawRequestSent.Add(hear);
        // The second time the player has been there before; the third time he travels to a person.
        foreach (bool isGoTo in (bool[])[false, false, true])
        {
            sent.Clear();
            run.Do(() => new ResponseCellJoin { Frame = me.Frame, Pad = "Spawn", isGoTo = isGoTo, x = pad.X, y = pad.Y }.Execute());
            run.Frames(10);
            Assert.Single(sent);
            CheckPlace();
        }
        // Two have arrived at the same moment, and the second will step aside too: not to the same place.
        var first = Flat(me.eGO!.Transform.Position);
        others[1].storePosition(pad.X, pad.Y);
        run.Do(() => new ResponseCellJoin { Frame = me.Frame, Pad = "Spawn" }.Execute());
        run.Frames(10);
        CheckPlace();
        Assert.True(Vector2.Distance(first, Flat(me.eGO!.Transform.Position)) > 3.99f);
        // Those whose map still loads come after the player, and step aside themselves.
        area.Newcomers.UnionWith(others);
        run.Do(() => new ResponseCellJoin { Frame = me.Frame, Pad = "Spawn" }.Execute());
        run.Frames(10);
        Assert.True(Vector2.Distance(pad, Flat(me.eGO!.Transform.Position)) < 0.1f);
        Tellum.RawRequestSent.Remove(hear);

        void CheckPlace()
        {
            var here = Flat(me.eGO!.Transform.Position);
            Assert.All(others, other => Assert.True(Vector2.Distance(new(other.X, other.Y), here) > 3.99f, other.Name));
            Assert.InRange(Vector2.Distance(pad, here), 3.99f, 7);
        }
    }

    /// <summary>Else the exit would lead back at once, each time.</summary>
    [Fact]
    public void Who_steps_aside_for_a_wolf_does_not_step_into_the_exit()
    {
        using var run = new GameRun();
        run.Enter();
        run.Do(static () => Area.SendTransfer("mumblewood", "", "Ring", "Spawn"));
        run.Until(static () => Area.currentArea is { mapName: "mumblewood", CurrentCell: not null }, "the wood");
        foreach (float x in (float[])[-2, -1, 0, 1, 2])
        {
            Area.currentArea!.getMonsterByMonMapID(7)!.storePosition(x, -4);
            run.Do(static () => new ResponseCellJoin { Frame = "Brambles", Pad = "Ring" }.Execute());
            run.Frames(60);
            Assert.Equal("Brambles", Entity.mainPlayer!.Frame);
        }
    }

    static Vector2 Flat(Vector3 at) => new(at.X, at.Y);
}
