using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>A rectangle of the interface, placed by anchors in its parent.</summary>
public sealed class UiRect : Transform
{
    public Vector2 AnchorMin { get; set; } = new(0.5f);
    public Vector2 AnchorMax { get; set; } = new(0.5f);
    public Vector2 Pivot { get; set; } = new(0.5f);
    public Vector2 Place { get; set; }
    public Vector2 SizeDelta { get; set; }
    public Vector2 OffsetMin { get; set; }
    public Vector2 OffsetMax { get; set; }
    public Vector2 Size => SizeDelta;
    public Rect Area => new(-Size.X * Pivot.X, -Size.Y * Pivot.Y, Size.X, Size.Y);
    internal override void CopyPlace(Transform from)
    {
        base.CopyPlace(from);
        var rect = (UiRect)from;
        (AnchorMin, AnchorMax, Pivot, SizeDelta, Place) = (rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.SizeDelta, rect.Place);
    }
    public void SetSize(int axis, float size) { }
    public void SetPivot(Vector2 pivot) { }
    public void Corners(Span<Vector3> world) { }
    public bool ScreenToLocal(Vector2 screen, out Vector2 local) { local = default; return false; }
    public bool Contains(Vector2 screen) => false;
}
