using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Client.Tests.World;

public sealed class MinimapTests
{
    [Fact]
    public void The_small_map_of_a_dungeon_makes_room_for_talks()
    {
        using var run = new GameRun();
        run.Enter();
        run.Do(static () => Area.moveToArea("wickworks"));
        run.Until(static () => Scenes.Find("Minimap/Cells/Enter") != null, "the small map");
        run.Do(static () => Apop.Open(161));
        run.Until(static () => Game.IsTalking, "the talk");
        run.Frames(2);
        Assert.Null(Scenes.Find("Minimap/Cells/Enter"));
        run.Do(static () => Apop.Close());
        run.Until(static () => Scenes.Find("Minimap/Cells/Enter") != null, "the small map again");
        run.Do(static () => UIQuestDetail.Open(Quests.Get(1)!, QuestMode.Log));
        run.Frames(2);
        Assert.Null(Scenes.Find("Minimap/Cells/Enter"));

        // Another one stands elsewhere, and is drawn where its map wants it.
        var (place, wanted) = (new SceneObject("elsewhere") { IsActive = false }, new SceneObject("HUD"));
        var map = place.Add<MapMinimap>();
        (map.Wiring, map.TargetCanvas) = (Scenes.First<MapMatrixWiring>(), wanted.Add<Canvas>());
        run.Do(() => place.IsActive = true);
        run.Frames(3);
        Assert.NotNull(wanted.Find("Minimap/Cells"));
        run.Do(() => place.IsActive = false);
        run.Frames(3);
        Assert.Equal((true, 0), (wanted.IsAlive(), wanted.Transform.Children.Count));
    }
}
