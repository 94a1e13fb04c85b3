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

    /// <summary>Puts a tooltip above what it explains, or below it where there is no room above, and never over an edge.</summary>
    public static void PlaceAbove(this UiRect tip, UiRect explained, float gap, float margin)
    {
        Layout.Now(tip);
        Span<Vector3> corners = stackalloc Vector3[4];
        explained.Corners(corners);
        var (room, size) = (((UiRect)tip.Parent!).Area, tip.Size * new Vector2(tip.Scale.X, tip.Scale.Y));
        var (low, high) = (tip.Parent!.ToLocal(corners[0].AsVector2()), tip.Parent.ToLocal(corners[2].AsVector2()));
        bool isAbove = high.Y + gap + size.Y <= room.Max.Y - margin;
        float most = room.Max.X - margin - size.X / 2, least = room.Min.X + margin + size.X / 2;
        tip.Pivot = new(0.5f, isAbove ? 0 : 1);
        tip.Position = new(MathF.Max(least, MathF.Min((low.X + high.X) / 2, most)), isAbove ? high.Y + gap : low.Y - gap, 0);
    }
}
