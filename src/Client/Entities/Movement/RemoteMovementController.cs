using System.Numerics;

namespace Everglow.Entities;

/// <summary>
/// Follows the server's reports about another player: the direction while they walk, and the reported position once they stand.
/// </summary>
public sealed class RemoteMovementController : MovementController
{
    const float correctionThreshold = 0.15f, correctionSpeed = 8, Arrived = 0.03f;
    // The shortest correction that is walked, and the shortest that the figure turns round for.
    const float StepWay = 0.5f, LongWay = 3;

    EntityMovementUpdater? emu;
    Vector3 serverPosition;
    /// <summary>Where he looked before he turned round for a correction.</summary>
    Entity.Direction? lastFacingDirection;
    bool hasCorrection, isKnown, isNew;

    protected override void OnEnabled() => emu = Object.Get<EntityMovementUpdater>();

    /// <summary>Handles a movement report of the server.</summary>
    public void UpdateRemote(ResponseMovement message)
    {
        emu ??= Object.Get<EntityMovementUpdater>();
        if (emu == null) return;
        var (place, way) = (message.position ?? new(), message.direction ?? new());
        Direction = new(way.x, way.y);
        emu.SetPace(message.speed);
        if (way.x != 0)
        {
            Face(way.x);
            lastFacingDirection = null;
        }
        serverPosition = new(place.x, place.y, 0);
        // A player added in the middle of a walk was placed where the walk began.
        if (!isKnown && IsMoving) Transform.Position = serverPosition with { Z = Transform.Position.Z };
        isKnown = isNew = true;
    }

    /// <summary>Between two fixed steps a body is drawn a little behind its next position.</summary>
    protected override void OnFixedStep()
    {
        // A dashing player is not pulled back to an older position.
        if (!isNew || IsDashing) return;
        isNew = false;
        hasCorrection = Left.Length() > correctionThreshold;
    }

    /// <summary>A new report counts too: how far it leads is known in the next fixed step.</summary>
    public override bool IsArriving => !IsDashing && (isNew || hasCorrection && !IsMoving && Left.Length() > StepWay);

    Vector3 Left => serverPosition - Transform.Position with { Z = 0 };

    bool IsDashing => emu?.player is { isDashing: true };

    public override void Stop()
    {
        base.Stop();
        (hasCorrection, isNew, lastFacingDirection) = (false, false, null);
        emu?.Correct(false);
    }

    /// <summary>Somebody who stands already still gets to where the server has him.</summary>
    public override void Halt()
    {
        if (IsMoving) Stop();
    }

    protected override void OnUpdate()
    {
        if (emu == null) return;
        if (IsDashing) hasCorrection = false;
        if (!hasCorrection || IsMoving)
        {
            if (emu.isCorrecting) emu.Correct(false);
            return;
        }
        var way = Left;
        float far = way.Length(), step = correctionSpeed * Clock.Delta;
        if (far < Arrived)
        {
            Finish();
            return;
        }
        emu.Correct(far > StepWay);
        if (far > LongWay && emu.player is { Foe: null } player)
        {
            lastFacingDirection ??= player.direction;
            Face(way.X);
        }
        var next = Transform.Position + (step < far ? way * (step / far) : way);
        if (Transform.Parent is { } ground
            && Blockers.InWay(ground.ToWorld(new(Transform.Position.X, Transform.Position.Y)), ground.ToWorld(new(next.X, next.Y))))
        {
            Transform.Position = serverPosition with { Z = Transform.Position.Z };
            Finish();
        }
        else Transform.Position = next;
    }

    void Finish()
    {
        hasCorrection = false;
        emu!.Correct(false);
        if (lastFacingDirection is { } before && emu.player is { Foe: null } player) player.direction = before;
        lastFacingDirection = null;
    }

    void Face(float side)
    {
        if (emu!.player is { } player) player.direction = side >= 0 ? Entity.Direction.Right : Entity.Direction.Left;
    }
}
