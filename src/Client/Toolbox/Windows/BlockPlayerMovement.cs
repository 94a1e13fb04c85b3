/*
 * Blocks the main player's movement and ends a walk under way when enabled, and lifts the block
 * when disabled; without a player, neither does anything.
 */
using Everglow.Entities;

namespace Everglow.Toolbox;

/// <summary>Keeps the player still while a window is open.</summary>
[ForArchives]
public sealed class BlockPlayerMovement : Component
{
    protected override void OnEnabled()
    {
        if (Entity.mainPlayer is not { } player) return;
        player.isMovementBlocked = true;
        player.StopWalking();
    }

    protected override void OnDisabled()
    {
        if (Entity.mainPlayer is { } player) player.isMovementBlocked = false;
    }
}
