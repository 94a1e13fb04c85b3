/*
 * Moves objects by time or by the example of another object. AS_Mover sets a start time in Begin,
 * and OnUpdate turns the time since then into a share of the way, which ApplyAt eases and Place
 * writes. AS_TeleportToGameObject copies the transform of another object at its start and, with
 * Loop, in each update. AS_SpinAndStop fixes its final angle in StartSpin before it turns, so that
 * OnUpdate just blends towards it. The mover and the spinner run their end actions from OnUpdate
 * when a pass or spin is over.
 */
using System.Numerics;

namespace Everglow.Scripts;

/// <summary>Carries its object from one place to another, once, again and again, or to and fro.</summary>
[ForArchives]
public sealed class AS_Mover : ActionScriptWithEndActions
{
    /// <summary>
    /// In seconds; with 0 or less a pass is over in its first update.
    /// </summary>
    public float duration = 1;
    /// <summary>The share of the way at which the first pass begins.</summary>
    public float normalizedStartTime;
    /// <summary>
    /// Neither gives one pass, loop alone starts over from the start, pingPong alone goes there and
    /// back once, and both go on without end.
    /// </summary>
    public bool loop, pingPong;
    [CodeOnly] public bool movingForward { get; private set; } = true;
    public float arcHeight;
    /// <summary>How long it stays before each pass. Its time runs on, so it then continues where it would be by now.</summary>
    public float startDelay;
    /// <summary>Whether places count from its parent.</summary>
    public bool useLocalSpace = true;
    /// <summary>Without them it is where the object stands.</summary>
    public Vector3 startPosition, endPosition;
    public Curve movementCurve = Curve.Linear;
    public bool useRotation;
    public Vector3 startRotation, endRotation;
    public bool useScale;
    public Vector3 startScale = Vector3.One, endScale = Vector3.One;
    public float XRandomMinOffset, XRandomMaxOffset, YRandomMinOffset, YRandomMaxOffset;
    Vector3 randomOffsetVector;
    /// <summary>
    /// The moment at which the present pass would have been at share 0, which may lie before Begin
    /// was called.
    /// </summary>
    float startTime, startDelayTimer;

    [CodeOnly] public bool isMoving { get; private set; }

    Transform Piece => (myGameObject.OrNull() ?? Object).Transform;

    protected override void OnCreated()
    {
        var here = useLocalSpace ? Piece.Position : Piece.WorldPosition;
        // A place near zero counts as not given, so it is filled with where the object stands now.
        if (Num.Near(startPosition, Vector3.Zero)) startPosition = here;
        if (Num.Near(endPosition, Vector3.Zero)) endPosition = here;
    }

    public override void StartAction() => Begin();

    [Bindable]
    public void Begin()
    {
        (isMoving, movingForward, startDelayTimer) = (true, true, startDelay);
        // Drawn once for each Begin and added to the whole way, so start and end shift together.
        randomOffsetVector = new(Chance.Between(XRandomMinOffset, XRandomMaxOffset), Chance.Between(YRandomMinOffset, YRandomMaxOffset), 0);
        // To begin at 0.25 of 4 seconds, the start is set 1 second back.
        startTime = Clock.Now - normalizedStartTime * duration;
        // Places the object at once, so that it already stands there during the delay.
        ApplyAt(normalizedStartTime);
        // The share holds for one pass; a loop, which comes through Begin again, starts at 0.
        normalizedStartTime = 0;
    }

    [Bindable] public void Restart() => Begin();

    /// <summary>Begins at that share of the way.</summary>
    [Bindable]
    public void BeginAt(float share)
    {
        normalizedStartTime = share;
        Begin();
    }

    [Bindable] public void Stop() => isMoving = false;
    /// <summary>
    /// The clock is not held during a stop, so it goes on where it would be by now: a pass of 2
    /// seconds stopped at 0.5 for 1 second continues at 0.75.
    /// </summary>
    [Bindable] public void Resume() => isMoving = true;
    [Bindable] public void MoveToStart() => Place(startPosition, startRotation, startScale);
    [Bindable] public void MoveToEnd() => Place(endPosition, endRotation, endScale);
    [Bindable] public void PreviewAtNormalizedTime(float t) => ApplyAt(Num.Clamp01(t));

    public void ApplyAt(float t)
    {
        // A curve may go beyond 0 and 1. The place stays between the ends because share is
        // clamped, but the arc takes the raw value, so 1.1 dips below the line.
        float eased = movementCurve.At(Num.Clamp01(t)), share = Num.Clamp01(eased);
        var arc = new Vector3(0, arcHeight * MathF.Sin(eased * MathF.PI), 0);
        Place(Vector3.Lerp(startPosition, endPosition, share) + arc + randomOffsetVector,
            Vector3.Lerp(startRotation, endRotation, share), Vector3.Lerp(startScale, endScale, share));
    }

    void Place(Vector3 position, Vector3 angles, Vector3 scale)
    {
        var piece = Piece;
        if (useLocalSpace) piece.Position = position;
        else piece.WorldPosition = position;
        if (useRotation && useLocalSpace) piece.Angles = angles;
        else if (useRotation) piece.WorldTurn = angles.Z;
        if (useScale) piece.Scale = scale;
    }

    protected override void OnUpdate()
    {
        if (!isMoving) return;
        if (startDelayTimer > 0 && (startDelayTimer -= Clock.Delta) > 0) return;
        float share = duration > 0 ? Num.Clamp01((Clock.Now - startTime) / duration) : 1;
        ApplyAt(movingForward ? share : 1 - share);
        if (share < 1) return;
        // To and fro, the action ends at the far end and not on the way back.
        if (!pingPong || movingForward) EndAction();
        if (!pingPong && loop) Begin();
        else if (pingPong && (movingForward || loop)) (movingForward, startTime, startDelayTimer) = (!movingForward, Clock.Now, startDelay);
        else isMoving = false;
    }
}

/// <summary>Puts its object where another one is, once or from now on.</summary>
[ForArchives]
public sealed class AS_TeleportToGameObject : ActionScript
{
    public SceneObject? GameObjectToTeleportTo;
    public bool Loop = true, Position = true, Rotation, Scale;
    public Vector3 Offset;

    public override string CustomInspectorName() =>
        GameObjectToTeleportTo.IsAlive() ? $"Teleport to ({GameObjectToTeleportTo.Name})" : "Teleport to... <UNDEFINED>";

    public override void StartAction()
    {
        isRunning = true;
        ApplyTransform();
    }

    protected override void OnUpdate()
    {
        if (isRunning && Loop) ApplyTransform();
    }

    void ApplyTransform()
    {
        // Both objects have to be alive, or this frame changes nothing.
        if (!GameObjectToTeleportTo.IsAlive() || !myGameObject.IsAlive()) return;
        var (from, to) = (GameObjectToTeleportTo.Transform, myGameObject.Transform);
        // The offset counts along the world's axes and does not turn with the other object.
        if (Position) to.WorldPosition = from.WorldPosition + Offset;
        if (Rotation) to.WorldTurn = from.WorldTurn;
        if (Scale) to.Scale = from.Scale;
    }
}

/// <summary>Spins something, such as a wheel of fortune, until it stands still.</summary>
[ForArchives]
public sealed class AS_SpinAndStop : ActionScriptWithEndActions
{
    public SceneObject? SpinGameObject;
    public float minRotation = 720, maxRotation = 1440, spinDuration = 4;
    float elapsedTime, startAngle, targetAngle;
    float? stopAngle;
    bool isSpinning;

    public override void StartAction()
    {
        // StartSpin reads SpinGameObject without a check, so it is filled in first.
        SpinGameObject = SpinGameObject.OrNull() ?? Object;
        StartSpin();
    }

    /// <summary>Lets the next spin end at that angle.</summary>
    [Bindable] public void StopAt(float angle) => stopAngle = angle;

    /// <summary>Shows it at that angle, without a spin.</summary>
    [Bindable]
    public void StandAt(float angle)
    {
        isSpinning = false;
        (SpinGameObject.OrNull() ?? Object).Transform.WorldTurn = angle;
    }

    public void StartSpin()
    {
        (elapsedTime, isSpinning, startAngle) = (0, true, SpinGameObject!.Transform.WorldTurn);
        float least = startAngle - minRotation;
        // The angle falls during a spin. From 90 with minRotation 720, least is -630; to stop at
        // 45 it needs 45 more, and -675 is the same angle as 45. A given angle thus adds less than
        // one turn, whatever maxRotation says.
        targetAngle = least - (stopAngle is { } angle ? ((least - angle) % 360 + 360) % 360 : Chance.Between(0, maxRotation - minRotation));
        // The angle holds for one spin; the next is left to chance again.
        stopAngle = null;
    }

    protected override void OnUpdate()
    {
        if (!isSpinning || !SpinGameObject.IsAlive()) return;
        elapsedTime += Clock.Delta;
        float share = spinDuration > 0 ? Num.Clamp01(elapsedTime / spinDuration) : 1;
        // Eases in and out: a quarter of the time covers about 0.16 of the way, half of it 0.5.
        SpinGameObject.Transform.WorldTurn = Num.Lerp(startAngle, targetAngle, share * share * (3 - 2 * share));
        if (share < 1) return;
        isSpinning = false;
        DoEndAction();
    }
}
