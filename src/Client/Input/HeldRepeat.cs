namespace Everglow.Input;

/// <summary>Turns a held control into repeated steps.</summary>
struct HeldRepeat
{
    bool wasHeld;
    float next;

    /// <summary>Whether there is a step in this frame; the press itself is not one.</summary>
    public bool IsStep { get; private set; }

    public void Tick(bool isHeld, float now, float delay, float interval)
    {
        IsStep = isHeld && wasHeld && now >= next;
        if (IsStep) next = now + interval;
        else if (isHeld && !wasHeld) next = now + delay;
        wasHeld = isHeld;
    }
}
