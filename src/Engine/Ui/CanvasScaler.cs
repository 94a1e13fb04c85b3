using System.Numerics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Sets how many pixels a unit of its canvas has.</summary>
[ForArchives]
public sealed class CanvasScaler : Component
{
    Vector2 reference = new(1920, 1080);
    float match = 1, @fixed;

    /// <summary>The desired size of the canvas in units.</summary>
    public Vector2 Reference
    {
        get => reference;
        set
        {
            reference = value;
            Fit();
        }
    }

    /// <summary>0 keeps the reference width, 1 its height.</summary>
    public float Match
    {
        get => match;
        set
        {
            match = value;
            Fit();
        }
    }

    /// <summary>If above 0: a fixed number of pixels per unit.</summary>
    public float Fixed
    {
        get => @fixed;
        set
        {
            @fixed = value;
            Fit();
        }
    }

    internal float ScaleFor(Vector2 pixels) => @fixed > 0 ? @fixed
        : MathF.Pow(2, MathF.Log2(pixels.X / reference.X) * (1 - match) + MathF.Log2(pixels.Y / reference.Y) * match);

    void Fit()
    {
        if (IsOn) Object.Get<Canvas>()?.Fit();
    }

    protected override void OnEnabled() => Fit();
    protected override void OnDisabled() => Object.Get<Canvas>()?.Fit();
}
