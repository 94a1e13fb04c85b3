using System.Numerics;
using Everglow.Core.Util;
using Everglow.Engine.Graphics;

namespace Everglow.Hud;

/// <summary>Knows where players are on the screen, so that monsters' names make way.</summary>
public sealed class MonsterNameplateOcclusionManager : Singleton<MonsterNameplateOcclusionManager>
{
    /// <summary>The room that a player takes, in the player's own size.</summary>
    public float playerHalfWidth = 2.5f, playerHeight = 8;

    readonly List<Rect> playerRects = [];
    int lastUpdateFrame = -1;

    /// <summary>The camera that sees them, as of this frame.</summary>
    internal Camera? View { get; private set; }

    /// <summary>Whether a rectangle of the screen covers a part of a player; one that only touches does not.</summary>
    public static bool OverlapsAnyPlayer(Rect area)
    {
        if (Instance is not { } manager) return false;
        manager.UpdateRects();
        foreach (var player in manager.playerRects)
            if (area.Overlaps(player)) return true;
        return false;
    }

    internal void UpdateRects()
    {
        if (lastUpdateFrame == Clock.Frame) return;
        lastUpdateFrame = Clock.Frame;
        playerRects.Clear();
        View = Camera.Main;
        if (View == null || Entity.mainPlayer == null) return;
        foreach (var player in Entity.playersByID.Values)
        {
            if (!player.inSameFrame() || player.eGO is not { IsActiveInScene: true } figure) continue;
            Vector3 feet = figure.Transform.WorldPosition, size = figure.Transform.WorldScale;
            float half = playerHalfWidth * MathF.Abs(size.X), height = playerHeight * MathF.Abs(size.Y);
            Vector3 a = View.WorldToScreen(feet - new Vector3(half, 0, 0)), b = View.WorldToScreen(feet + new Vector3(half, height, 0));
            if (a.Z < 0 || b.Z < 0 || a.X == b.X || a.Y == b.Y) continue;
            playerRects.Add(new(MathF.Min(a.X, b.X), MathF.Min(a.Y, b.Y), MathF.Abs(b.X - a.X), MathF.Abs(b.Y - a.Y)));
        }
    }
}
