using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

public static class MenuPlace
{
    /// <summary>Puts the upper left corner of a menu at a point of its parent, or as near as it takes to see all of it.</summary>
    public static void PlaceAt(this UiRect menu, Vector2 at, float margin)
    {
        Layout.Now(menu);
        var (room, size) = (((UiRect)menu.Parent!).Area, menu.Size * new Vector2(menu.Scale.X, menu.Scale.Y));
        var (low, high) = (room.Min + new Vector2(margin, margin + size.Y), room.Max - new Vector2(margin + size.X, margin));
        menu.Pivot = new(0, 1);
        menu.Position = new(Vector2.Clamp(at, low, Vector2.Max(low, high)), 0);
    }
}
