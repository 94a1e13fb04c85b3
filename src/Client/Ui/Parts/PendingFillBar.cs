using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>The part of a health bar that is already lost, but whose hit has not been shown yet.</summary>
public sealed class PendingFillBar : Component
{
    float lastFrom = -1, lastTo = -1;

    public void Set(int hp, int pending, int maxHP)
    {
        bool isOwed = pending > 0 && maxHP > 0;
        float from = isOwed ? Num.Clamp01((float)hp / maxHP) : 0, to = isOwed ? Num.Clamp01(((float)hp + pending) / maxHP) : 0;
        if (Num.Near(from, lastFrom) && Num.Near(to, lastTo) || Transform is not UiRect rect) return;
        (lastFrom, lastTo) = (from, to);
        (rect.AnchorMin, rect.AnchorMax, rect.OffsetMin, rect.OffsetMax) = (new(from, 0), new(to, 1), default, default);
    }
}
