using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Toolbox;

/// <summary>Keeps a panel beside the object that it refers to, inside a band, and shows its pointer line only where that fits.</summary>
[LooksOnly, ForArchives]
public sealed class UITrackPosition : Component
{
    public Transform? trackThis;
    /// <summary>The point of a tracked rectangle, from 0 to 1; the upper left corner at first.</summary>
    public Vector2 trackAnchor = new(0, 1);
    public Vector3 trackOffset;
    public bool on;
    public int apopID = -1;
    /// <summary>Whether the range of the line is taken from <see cref="list"/>.</summary>
    public bool isApopLead = true;
    public UIApopListManager? list;
    public Image? leadImage;
    public SceneObject? leadTop, leadBottom;
    public UiRect? clampWithin;
    public float clampPadding = 12;

    protected override void OnUpdate()
    {
        if (!on) return;
        if (trackThis.IsAlive()) Transform.WorldPosition = TrackedPoint(trackThis);
        if (clampWithin.IsAlive() && Transform is UiRect rect) Clamp(rect, clampWithin);
        ShowLead();
    }

    Vector3 TrackedPoint(Transform it)
    {
        var point = new Vector2(trackOffset.X, trackOffset.Y);
        if (it is UiRect { Area: var area }) point += area.Min + area.Size * trackAnchor;
        return new(it.ToWorld(point), it.WorldPosition.Z + trackOffset.Z * it.WorldScale.Z);
    }

    void Clamp(UiRect rect, UiRect within)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.Corners(corners);
        float bottom = float.PositiveInfinity, top = float.NegativeInfinity;
        foreach (var corner in corners)
        {
            float y = within.ToLocal(new Vector2(corner.X, corner.Y)).Y;
            (bottom, top) = (MathF.Min(bottom, y), MathF.Max(top, y));
        }
        float height = top - bottom, lowest = within.Area.Min.Y + clampPadding, highest = within.Area.Max.Y - clampPadding;
        float wanted = height >= highest - lowest ? (lowest + highest - height) / 2 : bottom < lowest ? lowest
            : top > highest ? highest - height : bottom;
        if (MathF.Abs(wanted - bottom) < 0.01f) return;
        var shift = within.ToWorld(new(0, wanted - bottom)) - within.ToWorld(default);
        rect.WorldPosition += new Vector3(shift, 0);
    }

    void ShowLead()
    {
        if (!leadImage.IsAlive()) return;
        var (top, bottom) = isApopLead ? (list.OrNull()?.leadRangeTop, list.OrNull()?.leadRangeBottom) : (leadTop, leadBottom);
        if (!top.IsAlive() || !bottom.IsAlive()) return;
        float y = leadImage.Transform.WorldPosition.Y;
        leadImage.Enabled = y <= top.Transform.WorldPosition.Y && y >= bottom.Transform.WorldPosition.Y;
    }
}
