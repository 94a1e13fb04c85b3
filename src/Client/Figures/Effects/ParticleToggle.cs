using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Scenery whose particle effects follow the settings.</summary>
public sealed class ParticleToggle : Component
{
    static bool _showParticles = true;
    static Signal ToggleParticles { get; } = new();

    public List<SceneObject> ChildParticles = [];

    /// <summary>Whether the scenery must not change now, because a talk or a cutscene is shown.</summary>
    public static Func<bool> IsHeld { get; set; } = static () => false;

    public static bool ShowParticles
    {
        get => _showParticles;
        set
        {
            _showParticles = value;
            CatchUp();
        }
    }

    /// <summary>Follows the setting, also if it was changed while the scenery was held.</summary>
    public static void CatchUp() => ToggleParticles.Raise();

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
        if (IsHeld()) return;
        foreach (var particles in ChildParticles)
            if (particles.IsAlive()) particles.IsActive = ShowParticles;
    }
}
