/*
 * Sets a rectangle's width, height or both to the minimum or preferred size its contents ask for;
 * changing a setting, or switching the part on or off, marks the rectangle for layout, and Apply
 * then resizes one axis per call.
 */
using Everglow.Engine.Resources;

namespace Everglow.Engine.Ui;

public enum Fit { None, Min, Preferred }

/// <summary>Resizes its rectangle to the size of its contents.</summary>
[ForArchives]
public sealed class SizeFitter : RectPart
{
    Fit width, height;

    public Fit Width
    {
        get => width;
        set
        {
            width = value;
            if (IsOn) Layout.Mark(Rect);
        }
    }

    public Fit Height
    {
        get => height;
        set
        {
            height = value;
            if (IsOn) Layout.Mark(Rect);
        }
    }

    internal void Apply(UiRect rect, int axis)
    {
        // Axis 0 is the width, any other value the height.
        var fit = axis == 0 ? width : height;
        if (fit == Fit.None) return;
        var sizes = Sizes.Of(rect, axis);
        Layout.Resize(rect, axis, fit == Fit.Min ? sizes.Min : sizes.Preferred);
    }

    private protected override void Known(UiRect rect, bool isOn)
    {
        rect.Fitter = isOn ? this : null;
        Layout.Mark(rect);
    }
}
