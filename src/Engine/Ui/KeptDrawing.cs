using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;

namespace Everglow.Engine.Ui;

/// <summary>How a rectangle and everything below it were drawn, to draw them again while nothing of it changes.</summary>
sealed class KeptDrawing
{
    const float Turn = 1e-5f, Pixels = 0.02f;

    static readonly Stack<KeptDrawing> Spare = [];

    readonly Drawing drawing = new();
    Matrix3x2 view;
    Rect reach;
    float alpha;
    uint layers, pages;
    int pagesVersion;

    /// <summary>Whether all of it could be recorded; null before that was tried.</summary>
    public bool? IsWhole { get; private set; }

    /// <summary>
    /// One for a rectangle as it is seen now. It is recorded in a later frame: letters settle only after it has come to rest.
    /// </summary>
    public static KeptDrawing For(Painter painter, UiRect rect, float alpha)
    {
        if (!Spare.TryPop(out var kept)) kept = new();
        (kept.view, kept.reach, kept.alpha, kept.layers) = (rect.World * painter.View, painter.Reach ?? default, alpha, painter.Layers);
        (kept.pagesVersion, kept.IsWhole) = (GlyphPages.Version, null);
        return kept;
    }

    /// <summary>Its memory is used for the next one.</summary>
    public static void Forget(ref KeptDrawing? kept)
    {
        if (kept == null) return;
        kept.drawing.Clear();
        Spare.Push(kept);
        kept = null;
    }

    /// <summary>Whether it is still seen in the same way.</summary>
    public bool Fits(Painter painter, UiRect rect, float alpha) =>
        this.alpha == alpha && layers == painter.Layers && pagesVersion == GlyphPages.Version && IsNear(rect.World * painter.View, view)
        && IsNear(painter.Reach ?? default, reach);

    static bool IsNear(in Matrix3x2 a, in Matrix3x2 b) =>
        MathF.Abs(a.M11 - b.M11) < Turn && MathF.Abs(a.M12 - b.M12) < Turn && MathF.Abs(a.M21 - b.M21) < Turn
        && MathF.Abs(a.M22 - b.M22) < Turn && IsNear(a.Translation, b.Translation);

    static bool IsNear(Rect a, Rect b) => IsNear(a.Min, b.Min) && IsNear(a.Max, b.Max);
    static bool IsNear(Vector2 a, Vector2 b) => Vector2.DistanceSquared(a, b) < Pixels * Pixels;

    /// <summary>Records what is drawn until <see cref="End"/>.</summary>
    public void Begin(Painter painter, UiRect rect)
    {
        drawing.Begin(rect.World);
        GlyphPages.Drawn = 0;
        painter.Recorder = drawing;
    }

    public void End(Painter painter)
    {
        IsWhole = painter.Recorder == drawing;
        painter.Recorder = null;
        pages = GlyphPages.Drawn;
        if (IsWhole == false) drawing.Clear();
    }

    public void Draw(Painter painter, UiRect rect)
    {
        GlyphPages.MarkDrawn(pages);
        drawing.Draw(painter, rect.World);
    }
}
