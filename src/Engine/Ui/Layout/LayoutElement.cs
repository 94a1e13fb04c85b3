using Everglow.Engine.Resources;

namespace Everglow.Engine.Ui;

/// <summary>Sets the sizes that a rectangle requests from its layout group; -1 uses those of its contents.</summary>
[ForArchives]
public sealed class LayoutElement : RectPart
{
    readonly float[] min = [-1, -1], preferred = [-1, -1], flexible = [-1, -1];
    bool ignore;

    /// <summary>Whether the group ignores it.</summary>
    public bool Ignore
    {
        get => ignore;
        set
        {
            if (ignore == value) return;
            ignore = value;
            if (IsOn) Layout.MarkAbove(Rect);
        }
    }

    public float MinWidth { get => min[0]; set => Set(min, 0, value); }
    public float MinHeight { get => min[1]; set => Set(min, 1, value); }
    public float PreferredWidth { get => preferred[0]; set => Set(preferred, 0, value); }
    public float PreferredHeight { get => preferred[1]; set => Set(preferred, 1, value); }
    public float FlexibleWidth { get => flexible[0]; set => Set(flexible, 0, value); }
    public float FlexibleHeight { get => flexible[1]; set => Set(flexible, 1, value); }

    internal float Min(int axis) => min[axis];
    internal float Preferred(int axis) => preferred[axis];
    internal float Flexible(int axis) => flexible[axis];

    void Set(float[] of, int axis, float value)
    {
        if (of[axis] == value) return;
        of[axis] = value;
        if (IsOn) Layout.Mark(Rect);
    }

    private protected override void Known(UiRect rect, bool isOn)
    {
        rect.LayoutElement = isOn ? this : null;
        Layout.Mark(rect);
    }
}
