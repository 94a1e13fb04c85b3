namespace Everglow.Engine.Ui;

/// <summary>The least size, the size it would like and its share of what is left over.</summary>
readonly record struct Sizes(float Min, float Preferred, float Flexible)
{
    public static Sizes Of(UiRect rect, int axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        foreach (var graphic in rect.Graphics)
        {
            min = MathF.Max(min, axis == 0 ? graphic.MinWidth : graphic.MinHeight);
            preferred = MathF.Max(preferred, axis == 0 ? graphic.PreferredWidth : graphic.PreferredHeight);
        }
        if (rect.Arranger is { } group)
        {
            var own = group.Measure(rect, axis);
            (min, preferred, flexible) = (MathF.Max(min, own.Min), MathF.Max(preferred, own.Preferred), MathF.Max(flexible, own.Flexible));
        }
        if (rect.Wishes is { } wishes)
        {
            if (wishes.Min(axis) is >= 0 and var least) min = least;
            if (wishes.Preferred(axis) is >= 0 and var liked) preferred = liked;
            if (wishes.Flexible(axis) is >= 0 and var share) flexible = share;
        }
        return new(min, MathF.Max(min, preferred), flexible);
    }
}
