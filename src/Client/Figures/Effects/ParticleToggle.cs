/*
 * Shows or hides the particle objects below a piece of scenery according to one shared setting.
 * OnEnabled collects the objects, applies the setting and listens for changes; setting
 * ShowParticles raises the signal that makes listeners run toggle again.
 */
using Everglow.Engine.Graphics;
using Everglow.Ui;

namespace Everglow.Figures;

/// <summary>Scenery whose particle effects follow the settings.</summary>
[ForArchives]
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
        // The list is public and survives being disabled, so objects already in it are not added
        // twice.
        foreach (var system in systems)
            if (!ChildParticles.Contains(system.Object)) ChildParticles.Add(system.Object);
        toggle();
        Hear(ToggleParticles, toggle);
        // A change of the setting during a hold is skipped by toggle; this call catches up on it
        // when the hold ends.
        Hear(GameHold.Changed, _ => toggle());
    }

    void toggle()
    {
        // Behind a talk or a film the scenery does not change.
        if (GameHold.Has(Held.Hud)) return;
        foreach (var particles in ChildParticles)
            if (particles.IsAlive()) particles.IsActive = ShowParticles;
    }
}
