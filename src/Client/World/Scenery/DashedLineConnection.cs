using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.World;

/// <summary>Draws a dashed line from one object to another, straight or along a curve.</summary>
[LooksOnly, ForArchives]
public sealed class DashedLineConnection : MeshGraphic
{
    public enum LineState { Disabled, Visible, Available, Complete }

    /// <summary>A point that the line passes through.</summary>
    [ForArchives]
    public sealed class CurvePoint
    {
        /// <summary>How far it is to the left of the straight line, in halves of that line's length; to the right it is negative.</summary>
        public float factor = 0.5f;
        /// <summary>How far it is along the line: -1 at the start, 0 in the middle, 1 at the end.</summary>
        public float height;
    }

    const int SamplesPerSpan = 16, MaxDashes = 4000;
    const float Epsilon = 0.0001f;

    static readonly Comparison<CurvePoint> ByHeight = static (a, b) => a.height.CompareTo(b.height);

    public SceneObject? startPoint, endPoint;
    public List<CurvePoint> curvePoints = [];
    /// <summary>Drawn for each dash, along the line; without it dashes are plain.</summary>
    public Sprite? dashSprite;
    public float dashSize = 12, dashSpacing = 8, dashThickness = 4;
    public LineState state = LineState.Visible;
    public Color disabledColor = new(0.5f, 0.5f, 0.5f, 0.5f), visibleColor = Color.White, availableColor = new(1, 0.82f, 0.25f),
        completeColor = new(0.45f, 0.85f, 0.4f);

    readonly List<CurvePoint> sortedPoints = [];
    readonly List<Vector2> controlPoints = [], samples = [];
    readonly List<float> distances = [];
    bool curveFrozen;

    /// <summary>Clicks go through it, to the ground or to what it connects.</summary>
    public DashedLineConnection() => HitTarget = false;

    public LineState State => state;
    public Color StateColor => state switch
    {
        LineState.Disabled => disabledColor,
        LineState.Available => availableColor,
        LineState.Complete => completeColor,
        _ => visibleColor,
    };
    public override Texture? Texture => dashSprite?.Texture;

    protected override void OnCreated() => ReadCurve();

    [Bindable]
    public void ChangeState(int next)
    {
        if (Enum.IsDefined((LineState)next)) ChangeState((LineState)next);
        else
            Log.Warning($"[DashedLineConnection] {Object.Name}: there's no state {next}. "
                + "Use 0 Disabled, 1 Visible, 2 Available or 3 Complete.");
    }

    public void ChangeState(LineState next)
    {
        if (next == state) return;
        state = next;
        Rebuild();
    }

    /// <summary>Reads the ends again; otherwise the line stays where they were first.</summary>
    [Bindable]
    public void Refresh()
    {
        curveFrozen = false;
        Rebuild();
    }

    void ReadCurve()
    {
        curveFrozen = startPoint.IsAlive() && endPoint.IsAlive();
        if (curveFrozen) BuildSamples(ToLocal(startPoint!), ToLocal(endPoint!));
    }

    Vector2 ToLocal(SceneObject it) => Transform.ToLocal(it.Transform.WorldPosition.AsVector2());

    void BuildSamples(Vector2 start, Vector2 end)
    {
        sortedPoints.Clear();
        sortedPoints.AddRange(curvePoints);
        sortedPoints.Sort(ByHeight);
        controlPoints.Clear();
        controlPoints.Add(start);
        foreach (var point in sortedPoints) controlPoints.Add(CurvePointPosition(point.factor, point.height, start, end));
        controlPoints.Add(end);
        samples.Clear();
        distances.Clear();
        samples.Add(start);
        distances.Add(0);
        int spans = controlPoints.Count - 1, segments = spans == 1 ? 1 : SamplesPerSpan;
        for (int span = 0; span < spans; span++)
            for (int i = 1; i <= segments; i++)
            {
                var next = CatmullRom(controlPoints[Math.Max(span - 1, 0)], controlPoints[span], controlPoints[span + 1],
                    controlPoints[Math.Min(span + 2, spans)], (float)i / segments);
                distances.Add(distances[^1] + Vector2.Distance(samples[^1], next));
                samples.Add(next);
            }
    }

    internal static Vector2 CurvePointPosition(float factor, float height, Vector2 start, Vector2 end) =>
        start + (end - start) * ((height + 1) / 2) + factor * Side(start, end);

    /// <summary>Half the line, turned to the left.</summary>
    static Vector2 Side(Vector2 start, Vector2 end) => new Vector2(start.Y - end.Y, end.X - start.X) / 2;

    static Vector2 CatmullRom(Vector2 p0, Vector2 p1, Vector2 p2, Vector2 p3, float t) =>
        0.5f * (2 * p1 + (p2 - p0) * t + (2 * p0 - 5 * p1 + 4 * p2 - p3) * (t * t) + (3 * p1 - p0 - 3 * p2 + p3) * (t * t * t));

    protected override void Build(MeshBuilder mesh)
    {
        if (!curveFrozen) ReadCurve();
        if (!curveFrozen || distances[^1] < Epsilon || dashSize <= 0) return;
        var uv = dashSprite?.Uv ?? new(0, 0, 1, 1);
        float total = distances[^1], step = dashSize + MathF.Max(dashSpacing, 0);
        int cursor = 0;
        for (int dash = 0; dash < MaxDashes && dash * step < total; dash++)
        {
            float from = dash * step, to = MathF.Min(from + dashSize, total);
            var (a, b) = (PointAt(ref cursor, from), PointAt(ref cursor, to));
            float length = Vector2.Distance(a, b);
            if (length < Epsilon) continue;
            var aside = new Vector2(a.Y - b.Y, b.X - a.X) * (dashThickness / 2 / length);
            // The last dash shows only as much of the sprite as there is room for.
            float right = uv.X + uv.Width * Num.Clamp01((to - from) / dashSize), top = uv.Y + uv.Height;
            int first = mesh.Add(a - aside, StateColor, new(uv.X, uv.Y));
            mesh.Add(a + aside, StateColor, new(uv.X, top));
            mesh.Add(b + aside, StateColor, new(right, top));
            mesh.Add(b - aside, StateColor, new(right, uv.Y));
            mesh.Triangle(first, first + 1, first + 2);
            mesh.Triangle(first, first + 2, first + 3);
        }
    }

    /// <summary>The point at that distance along the curve. The cursor only moves on, so distances must not fall.</summary>
    Vector2 PointAt(ref int cursor, float distance)
    {
        while (cursor < samples.Count - 2 && distance > distances[cursor + 1]) cursor++;
        return Vector2.Lerp(samples[cursor], samples[cursor + 1], Num.Share(distances[cursor], distances[cursor + 1], distance));
    }
}
