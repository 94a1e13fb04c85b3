using Everglow.Engine.Scene;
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
    }
}
