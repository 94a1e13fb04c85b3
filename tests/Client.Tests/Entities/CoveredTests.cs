using System.Numerics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Toolbox;

namespace Everglow.Client.Tests.Entities;

/// <summary>Who stands in front of whom.</summary>
public sealed class CoveredTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Whoever_stands_behind_somebody_is_covered_except_the_player()
    {
        game.Enter();
        game.Do(() => new SceneObject("Occlusion").Add<NameplateOcclusionManager>());
        Player me = Entity.mainPlayer!, tobin = Entity.getPlayer("Tobin")!, wrenna = Entity.getPlayer("Wrenna")!;
        NameplateCastTarget[] all = [];
        game.Do(() => all = [.. new[] { me, tobin, wrenna }
            .Select(static it => it.eGO!.FindDeep(NameplateCastTarget.CastTargetName)!.Add<NameplateCastTarget>())]);
        void Expect(params bool[] covered)
        {
            game.Frames(3);
            Assert.Equal(covered, all.Select(NameplateOcclusionManager.IsCastTargetCovered));
        }
        void Stand(Player it, float x, float y) =>
            game.Do(() => it.eGO!.Transform.WorldPosition = new Vector3(x, y, it.eGO.Transform.WorldPosition.Z));
        Stand(me, -9, -4);
        Stand(tobin, 9, -4);
        Stand(wrenna, 0, -4);
        Expect(false, false, false);
        Stand(wrenna, 9, -5);
        Expect(false, true, false);
        Stand(wrenna, -9, -6.5f);
        Expect(false, false, false);
        Stand(me, -9, -7.5f);
        Expect(false, false, true);
    }
}
