namespace Everglow.Engine.Ui;

/// <summary>The minimum, the preferred size, and the share of spare room that it takes.</summary>
readonly record struct Sizes(float Min, float Preferred, float Flexible)
{
    /// <summary>The sizes that a rectangle requests; cached for one layout pass.</summary>
    public static Sizes Of(UiRect rect, int axis)
    {
        ref var known = ref axis == 0 ? ref rect.Across : ref rect.Upward;
        if (known.Pass != Layout.Pass) known = (Layout.Pass, Measure(rect, axis));
        return known.Sizes;
    }

    static Sizes Measure(UiRect rect, int axis)
    {
        float min = rect.LayoutElement?.Min(axis) ?? -1, preferred = rect.LayoutElement?.Preferred(axis) ?? -1,
            flexible = rect.LayoutElement?.Flexible(axis) ?? -1;
        bool asksMin = min < 0, asksPreferred = preferred < 0, asksFlexible = flexible < 0;
        if (asksMin || asksPreferred)
            foreach (var graphic in rect.Graphics)
            {
                if (asksMin) min = MathF.Max(min, axis == 0 ? graphic.MinWidth : graphic.MinHeight);
                // Measuring text is slow, so it is only done where the result is used.
                if (asksPreferred) preferred = MathF.Max(preferred, axis == 0 ? graphic.PreferredWidth : graphic.PreferredHeight);
            }
        if (rect.Arranger is { } group && (asksMin || asksPreferred || asksFlexible))
        {
            var own = group.Measure(rect, axis);
            if (asksMin) min = MathF.Max(min, own.Min);
            if (asksPreferred) preferred = MathF.Max(preferred, own.Preferred);
            if (asksFlexible) flexible = MathF.Max(flexible, own.Flexible);
        }
        min = MathF.Max(min, 0);
        return new(min, MathF.Max(min, preferred), MathF.Max(flexible, 0));
    }
}
