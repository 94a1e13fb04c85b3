using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>Estimates what the cameras can see.</summary>
static class Sight
{
    const float Widest = 2.4f;   // aspect ratio of the widest windows
    const float Reach = 16;      // size of a large figure around its origin

    public static bool Reaches(Transform it)
    {
        var at = it.WorldPosition;
        foreach (var camera in Camera.All)
        {
            if (!camera.IsRunning) continue;
            var away = Vector3.Abs(at - camera.Transform.WorldPosition);
            if (away.X < camera.Size * Widest + Reach && away.Y < camera.Size + Reach) return true;
        }
        return Camera.All.Count == 0;
    }
}
