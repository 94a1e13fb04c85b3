using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>The part of a health bar that has been lost already and not been seen yet.</summary>
public sealed class PendingFillBar : Component
{
    float lastFrom = -1, lastTo = -1;

    public void Set(int hp, int pending, int maxHP)
    {
        bool shows = pending >= 1 && maxHP >= 1;
        float from = shows ? Num.Clamp01((float)hp / maxHP) : 0, to = shows ? Num.Clamp01(((float)hp + pending) / maxHP) : 0;
        if (Num.Near(from, lastFrom) && Num.Near(to, lastTo)) return;
        (lastFrom, lastTo) = (from, to);
        Span((UiRect)Transform, from, to);
    }

    /// <summary>Lets a part of a bar reach from one share of it to another.</summary>
    internal static void Span(UiRect part, float from, float to)
    {
        (part.AnchorMin, part.AnchorMax) = (new(from, 0), new(to, 1));
        (part.OffsetMin, part.OffsetMax) = (default, default);
    }
}
