/*
 * Carries a player's position, direction and speed as movement.
 */
using System.ComponentModel;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMovement : Response
{
    public int PlayerID;
    public ComVector2? position;
    public ComVector2? direction;
    /// <summary>
    /// Stays 1 when the message leaves it out, rather than 0.
    /// </summary>
    [DefaultValue(1f)] public float speed = 1f;

    public ResponseMovement() => Cmd = "movement";
}
