using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Staff;

/// <summary>Starts, stops and moves particles, and moves a trail around the view.</summary>
public sealed class ParticlePage : Component
{
    const float Wind = 500, Pull = 3, Reach = 420;

    [Required] public UiRect? View;
    [Required] public ParticleSystem? Firework;
    [Required] public ParticleSystem? Fireflies;
    [Required] public TrailRenderer? Comet;
    [Required] public TextLabel? Count;
    [Required] public TextLabel? State;

    readonly List<ParticleSystem> systems = [];
    bool isFired;
    int shown = -1;

    protected override void OnCreated() => Object.GetAllBelow(systems);

    protected override void OnUpdate()
    {
        Comet!.Transform.Position = new(MathF.Sin(Clock.Now * 0.9f) * 560, 150 + MathF.Sin(Clock.Now * 1.7f) * 260, 0);
        if (View!.Contains(Devices.Mouse.Position)) Attract();
        int alive = 0;
        foreach (var system in systems) alive += system.Count;
        if (alive != shown) Count!.Text = $"{shown = alive} particles live";
        if (!isFired || IsBurning()) return;
        isFired = false;
        State!.Text = "The firework has ended by itself";
    }

    bool IsBurning()
    {
        foreach (var system in systems)
            if (system.Transform.Parent == Firework!.Transform && system.IsPlaying) return true;
        return Firework!.IsPlaying;
    }

    /// <summary>Lets the fireflies near the mouse fly to it.</summary>
    void Attract()
    {
        var world = Camera.Main!.ScreenToWorld(new(Devices.Mouse.Position, 0));
        var mouse = Fireflies!.Transform.ToLocal(new(world.X, world.Y));
        foreach (ref var fly in Fireflies.Particles)
        {
            var way = mouse - fly.Position;
            if (way.Length() < Reach) fly.Velocity += (way * Pull - fly.Velocity) * Clock.Delta * Pull;
        }
    }

    [Bindable]
    public void Fire()
    {
        Firework!.Play();
        isFired = true;
        State!.Text = "The firework burns";
    }

    [Bindable]
    public void Blow()
    {
        foreach (var system in systems)
            foreach (ref var particle in system.Particles) particle.Velocity.X += Wind;
    }

    [Bindable]
    public void SetGiving(bool isGiving)
    {
        foreach (var system in systems)
            if (system != Firework && isGiving) system.Play(false);
            else system.Stop(false);
    }

    [Bindable]
    public void SetPaused(bool isPaused)
    {
        foreach (var system in systems)
            if (isPaused) system.Pause(false);
            else if (system.IsPaused) system.Play(false);
    }

    [Bindable]
    public void SetPace(float pace)
    {
        foreach (var system in systems) system.TimeScale = pace;
    }
}
