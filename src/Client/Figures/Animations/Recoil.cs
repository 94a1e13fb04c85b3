using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Lets a figure recoil from a hit, whatever it plays: it leans, slides a little, makes a face and comes back.</summary>
/// <remarks>Only its bones move, never its position.</remarks>
public sealed class Recoil : Component
{
    const float Slide = 0.5f, Lean = 7, Struck = 0.03f, Held = 0.08f, Over = 0.32f;

    Transform? bones;
    SceneObject? mouth;
    float age, way, strength, ground;

    /// <param name="way">To the left (-1) or to the right (1).</param>
    /// <param name="strength">1 for a normal hit.</param>
    public static void Push(Entity hit, float way, float strength)
    {
        if (hit.eGO.OrNull() is not { } body || hit.avt.OrNull()?.getAnimator().OrNull()?.Object is not { } figure
            || figure.Find("Bones") is not { } bones)
            return;
        var it = body.Get<Recoil>() ?? body.Add<Recoil>();
        it.Rest();
        (it.bones, it.mouth) = (bones.Transform, bones.Find("HeadBone/head/face/Mouth/hurt"));
        it.ground = figure.Find("FootprintRing")?.Transform.Position.Y ?? 0;
        (it.age, it.way, it.strength, it.Enabled) = (0, body.Transform.Scale.X < 0 ? -way : way, strength, true);
        if (it.mouth != null) it.mouth.IsActive = true;
    }

    protected override void OnLateUpdate()
    {
        age += Clock.Delta;
        if (age >= Over || !bones.IsAlive())
        {
            Enabled = false;
            return;
        }
        float back = (age - Held) / (Over - Held);
        float share = strength * (age < Struck ? age / Struck : back <= 0 ? 1 : MathF.Cos(back * MathF.PI) * (1 - back));
        // It turns around its feet.
        var (sin, cos) = MathF.SinCos(-way * share * Lean * Num.Radians);
        bones.Position = new(way * share * Slide + sin * ground, ground - cos * ground, bones.Position.Z);
        bones.Angles = new(0, 0, -way * share * Lean);
    }

    protected override void OnDisabled() => Rest();

    void Rest()
    {
        if (bones.IsAlive()) (bones.Position, bones.Angles) = (new(0, 0, bones.Position.Z), default);
        if (mouth.IsAlive()) mouth.IsActive = false;
        (bones, mouth) = (null, null);
    }
}
