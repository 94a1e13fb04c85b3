namespace Everglow.Figures;

/// <summary>Opens and closes the eyes of a figure; its two children are the states.</summary>
[NeedsChild("open"), NeedsChild("closed"), ForArchives]
public sealed class EyesBlink : StateMachine
{
    const float Closed = 0.1f;

    public float MinTime = 1, MaxTime = 8;
    /// <summary>The part that is shown when they are closed.</summary>
    public CustomizableSlot? BlinkSlot;

    protected override void OnEnabled()
    {
        Change("open");
        Run(Blink());
    }

    IEnumerator<Wait> Blink()
    {
        BlinkSlot ??= Object.Find("eyesblink")?.Get<CustomizableSlot>();
        while (true)
        {
            // Without a head there are no eyelids to show.
            if (!HasLids())
            {
                yield return Wait.NextFrame;
                continue;
            }
            yield return Wait.Seconds(MinTime + Random.Shared.NextSingle() * (MaxTime - MinTime));
            Change("closed");
            yield return Wait.Seconds(Closed);
            Change("open");
        }
    }

    bool HasLids()
    {
        if (BlinkSlot == null) return false;
        if (BlinkSlot.spriteRenderer?.Sprite != null) return true;
        var worn = BlinkSlot.Transform.Children;
        for (int i = 0; i < worn.Count; i++)
            if (worn[i].Object.Get<CustomizableSlot>()?.spriteRenderer?.Sprite != null) return true;
        return false;
    }
}
