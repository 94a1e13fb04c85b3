using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Slides an object toward a target, or between several positions.</summary>
[LooksOnly, ForArchives]
public sealed class UIMovementTransform : Component
{
    public Transform? moveTarget;
    public Transform[] multiPositions = [];
    public Vector3 offset;
    /// <summary>The name of the target object, if no target is set.</summary>
    public string moveTargetName = "changeme";
    /// <summary>The share of the remaining distance that it moves in a second.</summary>
    public float moveSpeed = 0.2f;
    /// <summary>The duration of a move in tenths of a second.</summary>
    public float usualMoveTime = 40;
    /// <summary>Whether it moves to one of <see cref="multiPositions"/>.</summary>
    public bool multipos;
    public int pos;
    /// <summary>Frames to wait before it begins.</summary>
    public int startDelay;
    public bool tog, useToggle, ReturnToStartPos, disabled, moveInstant;
    /// <summary>An arrow that is mirrored at position 1.</summary>
    public SceneObject? toggleXScale;
    public bool customToggleScale;
    /// <summary>Others that move together with this one.</summary>
    public UIMovementTransform[] chainToggle = [];
    public bool zeroIsInvisible, oneIsInvisible;
    public SceneObject[] visibleExclusions = [];
    [CodeOnly] public float moveTime;
    [CodeOnly] public bool isVis = true;

    Transform? target;

    Transform? Position(int index) => index >= 0 && index < multiPositions.Length ? multiPositions[index].OrNull() : null;

    protected override void OnEnabled()
    {
        if (!ReturnToStartPos || Position(0) is not { } start) return;
        Transform.WorldPosition = start.WorldPosition;
        moveTime = usualMoveTime;
    }

    protected override void OnStart()
    {
        if (disabled) return;
        target = multipos ? moveTarget : Scenes.Find(moveTargetName)?.Transform;
        if (moveInstant && target.IsAlive()) Transform.WorldPosition = target.WorldPosition + offset;
        moveTime = usualMoveTime;
        if (useToggle) TakePosition();
    }

    protected override void OnUpdate()
    {
        if (disabled) return;
        if (startDelay > 0) startDelay--;
        else if (target.IsAlive() && moveTime > 0) moveTime -= 10 * Clock.Delta;
    }

    protected override void OnLateUpdate()
    {
        if (disabled) return;
        if (startDelay < 1)
        {
            if (multipos) target = Position(pos);
            if (target.IsAlive() && moveTime > 0)
                Transform.WorldPosition = Vector3.Lerp(Transform.WorldPosition, target.WorldPosition + offset,
                    Num.Clamp01(moveSpeed * Clock.Delta));
        }
        if (zeroIsInvisible)
        {
            if (pos >= 0) SetVisible(pos > 0);
        }
        else if (oneIsInvisible && pos <= 1) SetVisible(pos < 1);
    }

    void SetVisible(bool visible)
    {
        if (visible == isVis) return;
        isVis = visible;
        var parts = new List<Component>();
        Object.GetAllBelow(parts, true);
        foreach (var part in parts)
            if (part is Renderer or Graphic && Array.IndexOf(visibleExclusions, part.Object) < 0) part.Enabled = visible;
    }

    void MoveTo(Transform? next) => (target, moveTime) = (next, usualMoveTime);

    /// <summary>Moves to the position for <see cref="tog"/>, and the others with it.</summary>
    void ApplyToggle()
    {
        TakePosition();
        foreach (var other in chainToggle)
        {
            if (!other.IsAlive() || other == this) continue;
            other.tog = tog;
            other.TakePosition();
        }
    }

    void TakePosition()
    {
        pos = tog ? 1 : 0;
        MoveTo(Position(pos));
        if (toggleXScale.IsAlive()) toggleXScale.Transform.Scale = new(pos == 1 ? -1 : 1, 1, 1);
    }

    void Mirror(bool mirrored)
    {
        if (toggleXScale.IsAlive()) toggleXScale.Transform.Scale = toggleXScale.Transform.Scale with { X = mirrored ? -1 : 1 };
    }

    [Bindable]
    public void Toggle()
    {
        tog = !tog;
        ApplyToggle();
    }

    /// <summary>Goes back to position 0.</summary>
    [Bindable]
    public void Show()
    {
        if (tog) Toggle();
    }

    [Bindable] public void MakeMove(string name) => MoveTo(Scenes.Find(name)?.Transform);

    [Bindable]
    public void MakeMoveIndex(int n)
    {
        pos = n;
        MoveTo(Position(n));
        if (!customToggleScale) Mirror(n == 1);
    }

    [Bindable] public void PositiveScale() => Mirror(false);
    [Bindable] public void NegativeScale() => Mirror(true);
}
