using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Text;

public enum Align { Left, Center, Right, TopLeft, Top, TopRight, BottomLeft, Bottom, BottomRight }
public enum Overflow { Show, Ellipsis, Cut }

/// <summary>Text with tags, in the interface.</summary>
[ForArchives]
public sealed class TextLabel : Graphic, IText
{
    readonly TextBlock block;
    Vector2 wanted;
    int measured = -1;
    float measuredWidth = float.NaN, highAtWidth;

    public TextLabel() => (HitTarget, block) = (false, new() { Owner = this });

    public string Text { get => block.Text; set => Set(ref block.Text, value ?? ""); }
    public Font? Font { get => block.Font; set => Set(ref block.Font, value); }
    /// <summary>The font size in canvas units.</summary>
    public float Size { get => block.Size; set => Set(ref block.Size, value); }
    /// <summary>Whether tags are interpreted; otherwise they are shown as text.</summary>
    public bool Rich { get => block.Rich; set => Set(ref block.Rich, value); }
    public Align Align { get => block.Align; set => Set(ref block.Align, value); }
    public bool Wrap { get => block.Wrap; set => Set(ref block.Wrap, value); }
    public Overflow Overflow { get => block.Overflow; set => Set(ref block.Overflow, value); }
    /// <summary>How many lines are shown; 0 is all.</summary>
    public int MaxLines { get => block.MaxLines; set => Set(ref block.MaxLines, value); }
    /// <summary>The smallest and the largest font size when the text is to fit its rectangle; 0 0 turns this off.</summary>
    public Vector2 AutoSize { get => block.AutoSize; set => Set(ref block.AutoSize, value); }

    private protected override void Switched()
    {
        base.Switched();
        if (!IsOn) block.Rest();
    }

    void Set<T>(ref T field, T value)
    {
        if (block.Set(ref field, value) && Object?.Transform is UiRect rect) Ui.Layout.Mark(rect);
    }

    /// <summary>The size of the text if no line may be wider.</summary>
    public Vector2 Measure(float width = float.PositiveInfinity) => block.Measure(width);

    public TextLayout Layout
    {
        get
        {
            UpdateNow();
            Rect.LookChanged();          // the caller may colour single letters
            return block.Layout;
        }
    }

    [Resources.CodeOnly] public Func<Vector2, Color, Color>? Shade { get => block.Shade; set => Show(ref block.Shade, value); }

    /// <summary>Updates the layout at once, if anything has changed.</summary>
    public void UpdateNow() => block.Refresh(Rect.Area, Color);

    /// <summary>The name of the link under a point of the screen, or null.</summary>
    public string? LinkAt(Vector2 screen) => Rect.ScreenToLocal(screen, out var point) ? Layout.LinkAt(point) : null;

    public override float PreferredWidth
    {
        get
        {
            if (measured != block.Version)
                (measured, wanted, measuredWidth) = (block.Version, block.Measure(float.PositiveInfinity), float.NaN);
            return wanted.X;
        }
    }

    public override float PreferredHeight
    {
        get
        {
            float width = Rect.Size.X;
            if (PreferredWidth <= width || !Wrap) return wanted.Y;
            if (measuredWidth != width) (measuredWidth, highAtWidth) = (width, block.Measure(width).Y);
            return highAtWidth;
        }
    }

    /// <summary>Caret and selection, while a text field edits this label.</summary>
    internal CaretMarks? Marks { get; set => Show(ref field, value); }

    internal override bool IsStill => Marks == null && Shade == null;

    protected internal override void Draw(Painter painter, Color tint)
    {
        UpdateNow();
        tint *= Tint;
        Marks?.DrawBelow(painter, Rect.World, block.Layout, tint.A);
        block.Draw(painter, Rect.World, tint, Object.Get<Outline>() is { IsOn: true } outline ? outline : null,
            Object.Get<Shadow>() is { IsOn: true } shadow ? shadow : null);
        Marks?.DrawAbove(painter, Rect.World, block.Layout, Color, tint.A);
    }
}
