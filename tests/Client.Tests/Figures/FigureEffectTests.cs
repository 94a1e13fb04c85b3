using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Client.Tests.Figures;

/// <summary>What makes figures transparent, and what stops their effects for a while.</summary>
public sealed class FigureEffectTests : IDisposable
{
    readonly GameRun game = new(null);

    public void Dispose() => game.Dispose();

    [Fact]
    public void Auras_fade_sprites_on_top_of_what_else_changes_them()
    {
        var ghost = new Player(new() { uid = 9, Name = "Ghost" }) { eGO = new SceneObject("p:9") };
        var cloak = new SceneObject("cloak", ghost.eGO.Transform).Add<SpriteRenderer>();
        var glow = new SceneObject("glow", new SceneObject("VFX", ghost.eGO.Transform).Transform).Add<SpriteRenderer>();
        cloak.Color = Color.White.WithAlpha(0.8f);
        ghost.SetAuraOpacity("veil", 0.5f);
        ghost.SetAuraOpacity("mist", 0.9f);
        game.Frames(2);
        Assert.Equal((0.4f, 1f), (cloak.Color.A, glow.Color.A));

        cloak.Color = Color.White;                      // an animation makes it opaque
        game.Frames(2);
        Assert.Equal(0.5f, cloak.Color.A);

        ghost.ClearAuraOpacity();
        game.Frames(2);
        Assert.Equal(1, cloak.Color.A);
        Assert.False(ghost.eGO.Get<AuraOpacityFader>()!.Enabled);
        ghost.DestroyGameObject();
    }

    [Theory, InlineData(ParticleRotator.RotationProperty.Spin, 90), InlineData(ParticleRotator.RotationProperty.StartRotation, 10)]
    public void A_change_of_spin_takes_the_particles_that_are_out_with_it(ParticleRotator.RotationProperty property, float spin)
    {
        var it = new SceneObject("sparks");
        var sparks = it.Add<ParticleSystem>();
        (sparks.Spin, sparks.Lifetime, sparks.Rate) = (new(10), new(100), 0);
        game.Do(() => sparks.Emit(1));
        var rotator = it.Add<ParticleRotator>();
        (rotator.particleSystem, rotator.property, rotator.duration, rotator.endRotation) = (sparks, property, 0.1f, 90);
        game.Frames(10);
        Assert.Equal(spin, sparks.Particles[0].Spin);
        it.Destroy();
    }

    [Fact]
    public void Changing_maps_stops_running_effects_and_restarts_only_these()
    {
        var figure = new SceneObject("figure");
        var runs = new SceneObject("runs", figure.Transform).Add<ParticleSystem>();
        var rests = new SceneObject("rests", figure.Transform).Add<ParticleSystem>();
        game.Frames(1);
        runs.Play(false);
        rests.Stop(false, true);
        var effects = ParticleDisablerOnMapSwitch.AttachTo(figure)!;
        Area.OnChangeAreaStart.Raise();
        effects.StopForTransition();                    // a second stop keeps the list of running effects
        Assert.True(effects.IsStoppedForTransition);
        Assert.False(runs.IsPlaying);
        Area.OnChangeAreaEnd.Raise();
        Assert.Equal((true, false), (runs.IsPlaying, rests.IsPlaying));
        figure.Destroy();
    }
}
