using System.Numerics;
using Everglow.Engine.Platform;

namespace Everglow.Engine.Input;

/// <summary>One finger on the screen.</summary>
public sealed class Finger
{
    /// <summary>0 for the first finger that touches, then the next free number.</summary>
    public int Id { get; internal set; }
    public Vector2 Position { get; internal set; }
    public bool IsDown { get; internal set; }
    public bool WentDown { get; internal set; }
    public bool CameUp { get; internal set; }
    internal long System;

    /// <summary>Uses up the touch: for everybody who looks later in this frame there was none.</summary>
    public void Take() => WentDown = false;
}

/// <summary>A touch screen. Its button "press" is down while any finger touches.</summary>
public sealed class TouchScreen() : Device("Touchscreen")
{
    readonly List<Finger> fingers = [];

    /// <summary>Fingers that touch the screen or left it in this frame.</summary>
    public IReadOnlyList<Finger> Fingers => fingers;

    /// <summary>The finger that has touched longest.</summary>
    public Finger? Primary => fingers.Count > 0 ? fingers[0] : null;

    internal bool Has(long finger) => fingers.Exists(known => known.System == finger && known.IsDown);

    internal void Set(long finger, Vector2 at, bool isDown)
    {
        var it = fingers.Find(known => known.System == finger && known.IsDown);
        if (it == null)
        {
            if (!isDown) return;
            int id = 0;
            while (fingers.Exists(known => known.Id == id)) id++;
            fingers.Add(it = new Finger { Id = id, System = finger, WentDown = true });
            PlayerPress.Begin();
        }
        it.Position = at;
        it.CameUp |= it.IsDown && !isDown;
        it.IsDown = isDown;
        this["press"].Set(fingers.Exists(static known => known.IsDown) ? 1 : 0);
    }

    internal override void BeginFrame()
    {
        base.BeginFrame();
        fingers.RemoveAll(static finger => !finger.IsDown);
        foreach (var finger in fingers) finger.WentDown = false;
    }

    internal override void Release()
    {
        base.Release();
        foreach (var finger in fingers) (finger.CameUp, finger.IsDown) = (finger.CameUp || finger.IsDown, false);
    }
}
