using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Draws the links of a graph.</summary>
[LooksOnly]
public sealed class BezierCurveDrawer : Component
{
    const float LineWidth = 2, MinLinePixels = 1.5f, BandStep = 0.7f, HitPixels = 6;

    [Required] public NodeGraph graph = null!;

    /// <summary>One for each link of the graph, in the same order.</summary>
    readonly List<Conn> conns = [];
    readonly List<Bundle> bundles = [];
    int count;
    float width;

    protected override void OnLateUpdate()
    {
        var links = graph.AllConnections;
        while (conns.Count < links.Count) conns.Add(new());
        while (bundles.Count * Bundle.Size < links.Count) bundles.Add(AddBundle());
        float wanted = WidthAt((UiRect)Transform, LineWidth);
        if (count != links.Count || width != wanted)
            foreach (var bundle in bundles) bundle.Rebuild();
        (count, width) = (links.Count, wanted);
        for (int i = 0; i < count; i++)
            if (conns[i].Follow(links[i])) bundles[i / Bundle.Size].Rebuild();
    }

    Bundle AddBundle()
    {
        var bundle = new SceneObject("ConnectionLines", Transform).Add<Bundle>();
        (bundle.Lines, bundle.First, bundle.HitTarget) = (this, bundles.Count * Bundle.Size, false);
        bundle.Rect.SizeDelta = ((UiRect)Transform).Size;
        return bundle;
    }

    /// <summary>The width of a line that can be seen from afar too. It changes in steps, so that not each zoom makes new meshes.</summary>
    internal static float WidthAt(UiRect lines, float width)
    {
        var root = lines.RootCanvas!;
        float pixels = lines.WorldScale.X / root.Transform.WorldScale.X * root.Scale, band = MinLinePixels / width;
        if (pixels >= band) return width;
        while (pixels < band && band > 0.01f) band *= BandStep;
        return MinLinePixels / band;
    }

    /// <summary>Some of the links. While a node is dragged, only the bundles with its links are made anew.</summary>
    sealed class Bundle : LineMeshGraphic
    {
        public const int Size = 16;

        public BezierCurveDrawer Lines = null!;
        public int First;

        protected override void Build(MeshBuilder mesh)
        {
            for (int i = First; i < Math.Min(First + Size, Lines.count); i++)
                Stroke(mesh, Lines.conns[i].Points, Lines.conns[i].Color, Lines.width);
        }
    }

    /// <summary>Finds the link that is nearest to a point of the screen, if there is one close by.</summary>
    public Connection? TryHit(Vector2 screen)
    {
        var at = graph.PointAt(screen);
        float nearest = Vector2.DistanceSquared(at, graph.PointAt(screen + new Vector2(HitPixels, 0)));
        Connection? found = null;
        for (int i = 0; i < count; i++)
        {
            float distance = conns[i].DistanceSquared(at);
            if (distance < nearest) (nearest, found) = (distance, graph.AllConnections[i]);
        }
        return found;
    }

    static Color ColorOf(Connection link) => link switch
    {
        { output.HandleColor: { } color } => color,
        { output.Type: NodeComponentType.Pool or NodeComponentType.BranchOutput } => ConnectorView.ColorFor(link.output.Type),
        { input.HandleColor: { } color } => color,
        { input.IsNamed: true } or { input.Type: NodeComponentType.Helper } => ConnectorView.ColorFor(link.input.Type),
        _ => SkillForgeTheme.Instance.flowLine,
    };

    /// <summary>A link as it is drawn.</summary>
    sealed class Conn
    {
        const float CurveTolerance = 0.2f;
        const int MinSegments = 6, MaxSegments = 59;

        Connection? link;
        Vector2 from, to;
        Vector2[] points = [];
        int count;

        public Color Color { get; private set; }
        public ReadOnlySpan<Vector2> Points => points.AsSpan(0, count);

        /// <returns>Whether it looks different now.</returns>
        public bool Follow(Connection next)
        {
            var (begin, end) = (next.output.Point, next.input.Point);
            if (link == next && from == begin && to == end) return false;
            if (link != next) Color = ColorOf(next);
            (link, from, to) = (next, begin, end);
            Compute(begin, next.output.Handle, next.input.Handle, end);
            return true;
        }

        /// <summary>Divides the curve into as many straight parts as its bends need.</summary>
        void Compute(Vector2 a, Vector2 b, Vector2 c, Vector2 d)
        {
            float bend = MathF.Max((a - 2 * b + c).Length(), (b - 2 * c + d).Length());
            int segments = Math.Clamp((int)MathF.Ceiling(MathF.Sqrt(bend * 0.75f / CurveTolerance)), MinSegments, MaxSegments);
            count = segments + 1;
            if (points.Length < count) points = new Vector2[MaxSegments + 1];
            for (int i = 0; i < count; i++) points[i] = LineMeshGraphic.CubicCurve(a, b, c, d, i / (float)segments);
        }

        public float DistanceSquared(Vector2 at)
        {
            float nearest = float.MaxValue;
            for (int i = 1; i < count; i++)
            {
                var (begin, way) = (points[i - 1], points[i] - points[i - 1]);
                float share = Math.Clamp(Vector2.Dot(at - begin, way) / MathF.Max(way.LengthSquared(), 0.000001f), 0, 1);
                nearest = MathF.Min(nearest, Vector2.DistanceSquared(at, begin + way * share));
            }
            return nearest;
        }
    }
}
