/*
 * Keeps a fixed set of sparkle pictures and uses them again and again, so that none is made while
 * they twinkle. OnEnabled fills the set and puts every sparkle out. OnUpdate counts down a random
 * wait, then lets one idle sparkle begin at a random place, while the live ones age, turn and
 * change their scale. A sparkle is idle once its age has reached its life.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Lets sparkles twinkle inside its rectangle.</summary>
[LooksOnly]
public sealed class IAPSparkles : Component
{
    /// <summary>Sparkles keep their size and only change their scale, which needs no layout.</summary>
    const float Unit = 100;

    public Sprite? sprite;
    public Color color = Color.White;
    public int maxSparkles = 6;
    public Vector2 interval = new(0.15f, 0.5f), size = new(40, 90), lifetime = new(0.6f, 1.1f);
    /// <summary>In degrees per second.</summary>
    public float spin = 90;
    public float margin = 20;

    sealed class Sparkle(Image image)
    {
        public readonly Image Image = image;
        public float Age, Life, Size, Spin;
        public bool IsLive => Age < Life;
    }

    readonly List<Sparkle> sparkles = [];
    float wait;

    protected override void OnEnabled()
    {
        wait = Random.Shared.NextSingle() * interval.Y;
        while (sprite != null && sparkles.Count < maxSparkles) sparkles.Add(new(Overlay.Picture("Sparkle", Transform, sprite, Unit)));
        // Sparkles left over from an earlier time on screen would otherwise go on from where they
        // stopped.
        foreach (var sparkle in sparkles) End(sparkle);
    }

    static void End(Sparkle sparkle)
    {
        sparkle.Life = 0;
        sparkle.Image.Color = Color.Clear;
    }

    protected override void OnUpdate()
    {
        wait -= Clock.UnscaledDelta;
        bool isDue = wait <= 0;
        // The wait is drawn anew even if no sparkle is idle, so a missed turn is dropped and not
        // made up for later.
        if (isDue) wait = Overlay.Between(interval);
        foreach (var sparkle in sparkles)
        {
            if (sparkle.IsLive) Twinkle(sparkle);
            else if (isDue)
            {
                Begin(sparkle);
                isDue = false;
            }
        }
    }

    void Begin(Sparkle sparkle)
    {
        var area = ((UiRect)Transform).Area;
        // The margin is at most half the area, so the range cannot turn around: in an area 30
        // wide, a margin of 20 becomes 15 and sparkles sit in the middle.
        var edge = Vector2.Min(new(margin), area.Size / 2);
        Vector2 from = area.Min + edge, to = area.Max - edge;
        var rect = sparkle.Image.Rect;
        rect.Position = new(Overlay.Between(new(from.X, to.X)), Overlay.Between(new(from.Y, to.Y)), 0);
        (rect.Angles, rect.Scale) = (Overlay.AnyTurn, Vector3.Zero);
        (sparkle.Age, sparkle.Life) = (0, Overlay.Between(lifetime));
        (sparkle.Size, sparkle.Spin) = (Overlay.Between(size) / Unit, Overlay.Between(new(-spin, spin)));
    }

    void Twinkle(Sparkle sparkle)
    {
        sparkle.Age += Clock.UnscaledDelta;
        if (!sparkle.IsLive)
        {
            End(sparkle);
            return;
        }
        // Glow climbs to 1 in the first 30% of the life and falls to 0 over the rest; at an age of
        // 0.65 it is 0.5.
        float age = sparkle.Age / sparkle.Life, glow = age < 0.3f ? age / 0.3f : 1 - (age - 0.3f) / 0.7f;
        var rect = sparkle.Image.Rect;
        rect.Scale = new(glow * sparkle.Size, glow * sparkle.Size, 1);
        rect.Angles = new(0, 0, rect.Angles.Z + sparkle.Spin * Clock.UnscaledDelta);
        // The factor 1.5 gives full opacity from a glow of two thirds, so the sparkle shrinks
        // before it fades.
        sparkle.Image.Color = color.WithAlpha(Num.Clamp01(1.5f * glow) * color.A);
    }
}
