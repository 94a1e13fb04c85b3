using static System.MathF;

namespace Everglow.Engine.Animation;

/// <summary>Computes the named eases.</summary>
public static class Easing
{
    /// <summary>How far the back eases overshoot by default.</summary>
    public const float Overshoot = 1.70158f;

    static readonly Dictionary<string, Ease> Names = Collect();

    static Dictionary<string, Ease> Collect()
    {
        var names = new Dictionary<string, Ease>(StringComparer.OrdinalIgnoreCase);
        foreach (var ease in Enum.GetValues<Ease>()) names[ease.ToString()] = names["ease" + ease] = ease;
        return names;
    }

    /// <summary>Finds an ease by its name, "OutQuad" or "easeOutQuad"; case does not matter.</summary>
    public static bool TryParse(string? name, out Ease ease) => Names.TryGetValue(name ?? "", out ease);

    /// <summary>The eased value at a share of the time. It goes from 0 to 1 (a punch returns to 0) and may overshoot in between.</summary>
    public static float At(Ease ease, float share, float overshoot = Overshoot)
    {
        float t = Math.Clamp(share, 0, 1);
        if (t == 0) return 0;
        if (t == 1) return ease == Ease.Punch ? 0 : 1;
        if (ease is >= Ease.InSine and <= Ease.InOutBounce)
        {
            int at = ease - Ease.InSine;
            var curve = (Ease)((int)Ease.InSine + at / 3 * 3);
            return (at % 3) switch
            {
                0 => In(curve, t, overshoot),
                1 => 1 - In(curve, 1 - t, overshoot),
                _ => t < 0.5f ? In(curve, 2 * t, overshoot * 1.525f) / 2 : 1 - In(curve, 2 - 2 * t, overshoot * 1.525f) / 2,
            };
        }
        return ease switch
        {
            Ease.Spring => (Sin(t * PI * (0.2f + 2.5f * t * t * t)) * Pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t)),
            Ease.Punch => Pow(2, -10 * t) * Sin(t * 2 * PI / 0.3f),
            Ease.Flash => Flash(t, overshoot),
            Ease.InFlash => Flash(t, overshoot) * t,
            Ease.OutFlash => 1 - (1 - Flash(t, overshoot)) * (1 - t),
            Ease.InOutFlash => 0.5f + (Flash(t, overshoot) - 0.5f) * Abs(2 * t - 1),
            _ => t,
        };
    }

    /// <summary>The "in" half of each curve; "out" is its mirror image.</summary>
    static float In(Ease curve, float t, float overshoot) => curve switch
    {
        Ease.InSine => 1 - Cos(t * PI / 2),
        Ease.InQuad => t * t,
        Ease.InCubic => t * t * t,
        Ease.InQuart => t * t * t * t,
        Ease.InQuint => t * t * t * t * t,
        Ease.InExpo => t <= 0 ? 0 : Pow(2, 10 * (t - 1)),
        Ease.InCirc => 1 - Sqrt(Max(0, 1 - t * t)),
        Ease.InBack => t * t * ((overshoot + 1) * t - overshoot),
        Ease.InElastic => t is <= 0 or >= 1 ? t : -Pow(2, 10 * (t - 1)) * Sin((t - 1.075f) * 2 * PI / 0.3f),
        _ => 1 - Bounce(1 - t),
    };

    static float Bounce(float t) => t switch
    {
        < 1 / 2.75f => 7.5625f * t * t,
        < 2 / 2.75f => 7.5625f * (t -= 1.5f / 2.75f) * t + 0.75f,
        < 2.5f / 2.75f => 7.5625f * (t -= 2.25f / 2.75f) * t + 0.9375f,
        _ => 7.5625f * (t -= 2.625f / 2.75f) * t + 0.984375f,
    };

    /// <summary>Goes back and forth an odd number of times, so that it ends at 1.</summary>
    static float Flash(float t, float ways)
    {
        float at = t * (Max(1, Floor(ways)) is var whole && whole % 2 == 0 ? whole + 1 : whole == 1 ? 3 : whole) % 2;
        return at <= 1 ? at : 2 - at;
    }
}
