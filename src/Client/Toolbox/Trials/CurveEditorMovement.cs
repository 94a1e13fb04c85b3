using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Input;

namespace Everglow.Toolbox;

/// <summary>Moves its object along a curve again and again, to judge it.</summary>
/// <remarks>Enter writes the curve into the log, as templates spell it.</remarks>
[ForArchives]
public sealed class CurveEditorMovement : Component
{
    public Vector3 startPosition, destinationPosition;
    public float moveTime = 2;
    public Curve? myAnimationCurve;
    public string? myOutput;

    float elapsedTime;

    protected override void OnCreated() => StartMoving();

    public void StartMoving()
    {
        elapsedTime = 0;
        Transform.Position = startPosition;
    }

    protected override void OnUpdate()
    {
        elapsedTime += Clock.Delta;
        float share = moveTime > 0 ? Num.Clamp01(elapsedTime / moveTime) : 1;
        Transform.Position = Vector3.Lerp(startPosition, destinationPosition, Num.Clamp01(myAnimationCurve?.At(share) ?? share));
        if (share == 1) elapsedTime = 0;
        if (!InputManager.KeyPressedThisFrame(Key.Enter)) return;
        myOutput = string.Join(' ', (myAnimationCurve?.Keys ?? []).Select(static key => $"{key.Time},{key.Value},{key.In},{key.Out}"));
        Log.Info("Curve: " + myOutput);
    }
}
