using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Keeps effects out of a portrait.</summary>
public sealed class PortraitVfxSilencer : Component
{
    public static PortraitVfxSilencer? AttachTo(SceneObject? root)
    {
        if (root == null) return null;
        var silencer = root.Get<PortraitVfxSilencer>() ?? root.Add<PortraitVfxSilencer>();
        silencer.Silence();
        return silencer;
    }

    protected override void OnStart() => Silence();

    public void Silence()
    {
        while (Object.Get<ParticleDisablerOnMapSwitch>() is { } disabler) disabler.DestroyNow();
        var particles = new List<ParticleSystem>();
        Object.GetAllBelow(particles, true);
        foreach (var system in particles)
        {
            system.Emits = false;
            system.Stop(false, true);
            system.Enabled = false;
        }
        var trails = new List<TrailRenderer>();
        Object.GetAllBelow(trails, true);
        foreach (var trail in trails)
        {
            trail.IsEmitting = false;
            trail.Clear();
            trail.Enabled = false;
        }
    }
}
