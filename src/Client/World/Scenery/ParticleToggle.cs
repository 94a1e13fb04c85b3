using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Scenery whose particle effects follow the settings.</summary>
public sealed class ParticleToggle : Component
{
    static bool _showParticles = true;
    static Signal ToggleParticles { get; } = new();

    public List<SceneObject> ChildParticles = [];

    public static bool ShowParticles
    {
        get => _showParticles;
        set
        {
            _showParticles = value;
            ToggleParticles.Raise();
        }
    }

    protected override void OnEnabled()
    {
        var systems = new List<ParticleSystem>();
        Object.GetAllBelow(systems, true);
        foreach (var system in systems)
            if (!ChildParticles.Contains(system.Object)) ChildParticles.Add(system.Object);
        toggle();
        Hear(ToggleParticles, toggle);
    }

    void toggle()
    {
        foreach (var particles in ChildParticles)
            if (particles.IsAlive()) particles.IsActive = ShowParticles;
    }
}
