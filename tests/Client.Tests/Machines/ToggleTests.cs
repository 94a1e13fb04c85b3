using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Client.Tests.Machines;

public sealed class ToggleTests
{
    [Fact]
    public void Whoever_a_quest_keeps_away_has_no_name_over_the_empty_place()
    {
        using var run = new GameRun();
        run.Enter();
        run.Do(static () => Area.moveToArea("mumblewood", "Ring", "Spawn"));
        Monster? shadow = null;
        run.Until(() => (shadow = Area.currentArea?.getMonsterByMonMapID(17))?.eGO is { IsActive: false } && Area.currentArea?.getMonsterByMonMapID(10)?.nameTag is { IsActive: true }, "the shadow's absence");
        run.Frames(20);
        Assert.False(shadow!.nameTag is { IsActive: true });
    }
}
