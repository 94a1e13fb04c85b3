/*
 * Moves its object to an entity in every late update, mirrored to face the same way, and destroys
 * the object once the entity's own is gone. With untilMove, the component also removes itself when
 * the entity moves or turns, and the effect stays where it is.
 */
using System.Numerics;
using Everglow.Entities;

namespace Everglow.Fight;

/// <summary>Keeps an effect at an entity, either for good or until the entity moves away.</summary>
public sealed class FollowEntity : Component
{
    /// <summary>
    /// Compared with a squared distance, so it allows a movement of 0.01.
    /// </summary>
    const float Moved = 1e-4f;

    [CodeOnly] public Entity? entity;
    [CodeOnly] public Vector3 offsetLocal;
    [CodeOnly] public bool untilMove;
    Vector3 restPos;
    float restSign;
    bool armed;

    protected override void OnLateUpdate()
    {
        if (entity?.eGO is not { } own || !own.IsAlive())
        {
            Object.Destroy();
            return;
        }
        float sign = own.Transform.Scale.X >= 0 ? 1 : -1;
        if (untilMove)
        {
            var place = own.Transform.Position;
            // A dash keeps renewing the rest position, so the effect goes along and only movement
            // after the dash ends it.
            if (!armed || entity.isDashing)
            {
                restPos = place;
                restSign = sign;
                armed = true;
            }
            else if (Vector3.DistanceSquared(place, restPos) > Moved || sign != restSign)
            {
                this.Destroy();
                return;
            }
        }
        Transform.WorldPosition = new(own.Transform.ToWorld(new(offsetLocal.X, offsetLocal.Y)), Transform.WorldPosition.Z);
        // Takes the absolute value first, or a negative sign would flip the effect back in the
        // next frame.
        Transform.Scale = Transform.Scale with { X = sign * MathF.Abs(Transform.Scale.X) };
    }
}
