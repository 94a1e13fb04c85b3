using System.Runtime.CompilerServices;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        Main.Opened.Add(static main => TextureCompositor.Init(main.Transform));
        Entity.MakeFigure = static it => new Figure(it);
        // At the same height the player's own hero is drawn in front of others.
        Entity.Placed.Add(static it => it.eGO!.Add<ZOffset>().yOffset = it.isMainPlayer ? 0.02f : 0);
        Entity.DeathStarted.Add(static it => it.Figure.Shape.RemoveMonTransform(true));
        Player.ClassBundleLoaded.Add(static archive => ParticlesManager.Instance?.PreloadAllFromBundle(archive));
        Player.ClassBundleReleased.Add(static archive => ParticlesManager.Instance?.EvictBundleParticles(archive.BundleData?.Filename));
    }
}
