/*
 * Answers whether a screen rectangle touches a player. The rectangles of the players are worked
 * out at the first question in a frame and shared by all later ones in it, however many name
 * plates ask.
 */
using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.Entities;

/// <summary>Tracks where players are on the screen, so that names of monsters do not cover them.</summary>
public sealed class MonsterNameplateOcclusionManager : Singleton<MonsterNameplateOcclusionManager>
{
    /// <summary>The size of a player's figure at full scale.</summary>
    public float playerHalfWidth = 2.5f, playerHeight = 8;

    readonly List<Rect> playerRects = [];
    int lastUpdateFrame = -1;

    public static bool OverlapsAnyPlayer(Rect screen)
    {
        if (Instance is not { } manager) return false;
        manager.FindPlayers();
        foreach (var player in manager.playerRects)
            if (player.Overlaps(screen)) return true;
        return false;
    }

    void FindPlayers()
    {
        // The frame is marked before the checks below, so without a camera or main player the list
        // stays empty, and the answer false, until the next frame.
        if (lastUpdateFrame == Clock.Frame) return;
        lastUpdateFrame = Clock.Frame;
        playerRects.Clear();
        if (Camera.Main is not { } camera || Entity.mainPlayer == null) return;
        foreach (var player in Entity.playersByID.Values)
        {
            if (!player.inSameFrame() || player.eGO is not { IsActiveInScene: true } body) continue;
            var (feet, size) = (body.Transform.WorldPosition, MathF.Abs(body.Transform.WorldScale.Y));
            // At scale 1 with feet at (10, 0), the corners are (7.5, 0) and (12.5, 8) in the
            // world, before projection to the screen.
            var lower = camera.WorldToScreen(feet - new Vector3(playerHalfWidth * size, 0, 0));
            var upper = camera.WorldToScreen(feet + new Vector3(playerHalfWidth * size, playerHeight * size, 0));
            if (lower.Z >= 0 && upper.Z >= 0) playerRects.Add(Rect.FromCorners(new(lower.X, lower.Y), new(upper.X, upper.Y)));
        }
    }
}
