using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Client.Tests.World;

public sealed class WorldPressTests : IDisposable
{
    readonly GameRun game = new();

    [Fact]
    public void A_press_means_a_friend_before_an_exit_but_a_crowd_cannot_hide_the_exit()
    {
        game.Enter();
        game.Trouble("crowd=8");
        game.Until(static () => Entity.playersByID.Count > 8, "the crowd");
        var people = new List<Targetable>();
        Scenes.All(people);
        people.RemoveAll(static it => it.target is not Player { isMainPlayer: false });
        var exit = Scenes.Find("Enter/ToLane/Arrow")!.GetBelow<MapArrowPress>()!.Object.Get<Collider>()!;
        var (area, feet) = (exit.Bounds, new Vector2(exit.Bounds.Min.X + 1, exit.Bounds.Min.Y - 0.3f));
        Vector2 knees = new(feet.X, area.Center.Y), chest = feet + new Vector2(0, 4);

        foreach (var one in people) Place(one, new(area.Max.X + 20, 0));          // they appear anywhere
        Assert.Same(exit, WorldPointer.FindThing(knees));
        Place(people[0], feet);
        Assert.Null(WorldPointer.FindThing(knees));
        Assert.Same(people[0], WorldPointer.FindBody(knees));

        for (int i = 0; i < people.Count; i++) Place(people[i], feet + new Vector2(i * 2, 0));
        Assert.True(people.Count * 2 > area.Width);
        Assert.Same(exit, WorldPointer.FindThing(knees));
        Assert.Null(WorldPointer.FindThing(chest));
        Assert.NotNull(WorldPointer.FindBody(chest));
    }

    static void Place(Targetable who, Vector2 feet) => who.target!.eGO!.Transform.WorldPosition = new(feet, 0);

    public void Dispose() => game.Dispose();
}
