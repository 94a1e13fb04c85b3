using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Text;

public enum Align { Left, Center, Right, TopLeft, Top, TopRight, BottomLeft, Bottom, BottomRight }
public enum Overflow { Show, Ellipsis, Cut }

/// <summary>Text with tags, in a rectangle of the interface.</summary>
public sealed class TextLabel : Graphic
{
    public string Text { get; set; } = "";
    public Font? Font { get; set; }
    public float Size { get; set; } = 20;
    public bool Rich { get; set; } = true;
    public Align Align { get; set; }
    public bool Wrap { get; set; } = true;
    public Overflow Overflow { get; set; }
    public int MaxLines { get; set; }
    public Vector2 AutoSize { get; set; }
    public Vector2 Measure(float width = float.PositiveInfinity) => new(Text.Length * Size / 2, Size * 1.4f);
    public void UpdateNow() { }
    public string? LinkAt(Vector2 screen) => null;
}
