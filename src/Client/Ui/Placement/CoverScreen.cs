/*
 * Stretches its rectangle over the screen by converting two opposite screen corners into the
 * parent's coordinates, again in each late update because the parent may move.
 */
using System.Numerics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Covers the whole screen, wherever the window stands that it belongs to.</summary>
public sealed class CoverScreen : Component
{
    protected override void OnEnabled() => Cover();
    protected override void OnLateUpdate() => Cover();

    /// <summary>
    /// Anchored at the parent's minimum corner, offsets count from Area.Min: if that is -200 and
    /// the screen edge -500, the offset is -300. A failed conversion leaves the rectangle
    /// unchanged.
    /// </summary>
    void Cover()
    {
        if (Transform is not UiRect { Parent: UiRect above } rect
            || !above.ScreenToLocal(Vector2.Zero, out var min) || !above.ScreenToLocal(new(Screen.Width, Screen.Height), out var max))
            return;
        (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, Vector2.Zero);
        (rect.OffsetMin, rect.OffsetMax) = (min - above.Area.Min, max - above.Area.Min);
    }
}
