namespace Everglow.Input;

/// <summary>Turns a held control into steps.</summary>
struct HeldRepeat
{
    bool wasHeld;
    float next;

    /// <summary>Whether a step falls into this frame; the press itself is none.</summary>
    public bool IsStep { get; private set; }

    public void Tick(bool isHeld, float now, float delay, float interval)
    {
        IsStep = isHeld && wasHeld && now >= next;
        if (IsStep) next = now + interval;
        else if (isHeld && !wasHeld) next = now + delay;
        wasHeld = isHeld;
    }
}
