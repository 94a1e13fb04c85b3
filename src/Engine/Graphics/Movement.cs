using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>A renderer that is updated every frame, also while no camera sees it.</summary>
interface IMoving
{
    void Move(float delta);
}

/// <summary>Updates particles and trails once a frame, after all other objects have moved.</summary>
static class Movement
{
    static readonly List<IMoving?> Movers = [];

    public static void Join(Host host)
    {
        Movers.Clear();
        host.At(FrameStep.LateUpdate, MoveAll);
    }

    public static void Set(IMoving mover, bool on)
    {
        if (on) Movers.Add(mover);
        else if (Movers.IndexOf(mover) is >= 0 and var at) Movers[at] = null;
    }

    static void MoveAll()
    {
        float delta = Host.Current.Clock.Delta;
        int kept = 0;
        for (int i = 0; i < Movers.Count; i++)
        {
            if (Movers[i] is not { } mover) continue;
            if (FrameShare.HasTime((Component)mover)) mover.Move(delta);
            Movers[kept++] = mover;
        }
        Movers.RemoveRange(kept, Movers.Count - kept);
    }
}
