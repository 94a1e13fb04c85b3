using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Moves a stripe of light across an area.</summary>
static class Shine
{
    /// <param name="stripe">The light.</param>
    /// <param name="area">What it crosses.</param>
    /// <param name="share">Of its way; at both ends it is outside.</param>
    public static void Place(UiRect stripe, UiRect area, float share)
    {
        var (sin, cos) = MathF.SinCos(stripe.Angles.Z * Num.Radians);
        float half = (MathF.Abs(cos) * stripe.Size.X + MathF.Abs(sin) * stripe.Size.Y) / 2, way = Num.Clamp01(share);
        way *= way * (3 - 2 * way);
        stripe.Position = stripe.Position with { X = area.Area.Center.X - area.Size.X / 2 - half + (area.Size.X + 2 * half) * way };
    }
}
