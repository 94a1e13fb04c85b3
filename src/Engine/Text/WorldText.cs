using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Text;

/// <summary>Text with tags in the world; all lengths are world units.</summary>
[ForArchives]
public sealed class WorldText : Renderer, IText
{
    readonly TextBlock block;

    public WorldText() => block = new() { Owner = this, Size = 1, Align = Align.Center };

    public string Text { get => block.Text; set => block.Set(ref block.Text, value ?? ""); }
    public Font? Font { get => block.Font; set => block.Set(ref block.Font, value); }
    public float Size { get => block.Size; set => block.Set(ref block.Size, value); }
    /// <summary>Whether tags are interpreted; otherwise they are shown as text.</summary>
    public bool Rich { get => block.Rich; set => block.Set(ref block.Rich, value); }
    public Align Align { get => block.Align; set => block.Set(ref block.Align, value); }
    public bool Wrap { get => block.Wrap; set => block.Set(ref block.Wrap, value); }
    public Overflow Overflow { get => block.Overflow; set => block.Set(ref block.Overflow, value); }
    /// <summary>How many lines are shown; 0 is all.</summary>
    public int MaxLines { get => block.MaxLines; set => block.Set(ref block.MaxLines, value); }
    /// <summary>The smallest and the largest font size when the text is to fit its area; 0 0 turns this off.</summary>
    public Vector2 AutoSize { get => block.AutoSize; set => block.Set(ref block.AutoSize, value); }
    /// <summary>The rectangle around its position in which it is laid out; 0 0 does not limit it.</summary>
    public Vector2 Area { get; set; }

    private protected override void Switched()
    {
        base.Switched();
        if (!IsOn) block.Rest();
    }

    public Vector2 Measure(float width = float.PositiveInfinity) => block.Measure(width);

    public TextLayout Layout
    {
        get
        {
            UpdateNow();
            return block.Layout;
        }
    }

    [Resources.CodeOnly] public Func<Vector2, Color, Color>? Shade { get => block.Shade; set => block.Shade = value; }

    /// <summary>Updates the layout at once, if anything has changed.</summary>
    public void UpdateNow() => block.Refresh(new(-Area.X / 2, -Area.Y / 2, Area.X, Area.Y), Color);

    public override Rect Bounds => Cover(Transform.World, Layout.Bounds);

    public override void Draw(Painter painter)
    {
        painter.Use(Material, Overrides);
        UpdateNow();
        block.Draw(painter, Transform.World, Color.White, Object.Get<Ui.Outline>() is { IsOn: true } outline ? outline : null,
            Object.Get<Ui.Shadow>() is { IsOn: true } shadow ? shadow : null);
    }
}
