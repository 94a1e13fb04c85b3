using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Gives everything below its object one colour.</summary>
[LooksOnly, ForArchives]
public sealed class TintRenderers : Component
{
    public Color tint = Color.White;
    Color shown;

    protected override void OnStart() => Apply();

    protected override void OnUpdate()
    {
        if (!Num.Near(tint, shown)) Apply();
    }

    public void SetTint(Color color)
    {
        tint = color;
        Apply();
    }

    /// <summary>Takes a colour as text; one that cannot be read changes nothing.</summary>
    [Bindable]
    public void SetTint(string color)
    {
        if (Color.TryParse(color, out var known)) SetTint(known);
    }

    void Apply()
    {
        shown = tint;
        var all = new List<Renderer>();
        Object.GetAllBelow(all, true);
        foreach (var it in all) it.Color = tint;
    }
}

/// <summary>Fades the sprites below its object towards a colour, and towards nothing.</summary>
[LooksOnly, ForArchives]
public sealed class FadeChildSpriteRenderers : Component
{
    /// <summary>How much is left of their own colours, and of their opacity.</summary>
    public float colorFade = 1, alphaFade = 1;
    public Color newColor = Color.White;

    readonly Dictionary<SpriteRenderer, Color> originalColors = [];
    (float Color, float Alpha, Color New) shown;

    protected override void OnEnabled()
    {
        var all = new List<SpriteRenderer>();
        Object.GetAllBelow(all, true);
        foreach (var it in all) originalColors.TryAdd(it, it.Color);
        Apply();
    }

    protected override void OnUpdate()
    {
        if (shown != (colorFade, alphaFade, newColor)) Apply();
    }

    void Apply()
    {
        shown = (colorFade, alphaFade, newColor);
        foreach (var (it, own) in originalColors)
            if (it.IsAlive()) it.Color = Color.Lerp(newColor, own, Num.Clamp01(colorFade)) with { A = own.A * Num.Clamp01(alphaFade) };
    }
}
