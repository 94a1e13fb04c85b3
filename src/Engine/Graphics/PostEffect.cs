using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Graphics;

/// <summary>The kinds of post effects. Bloom, colour adjustments and vignette are drawn; the others are kept for content only.</summary>
public enum PostEffectKind
{
    Bloom, ChannelMixer, ChromaticAberration, ColorAdjustments, ColorCurves, DepthOfField, FilmGrain, LensDistortion,
    LiftGammaGain, MotionBlur, PaniniProjection, ShadowsMidtonesHighlights, SplitToning, Tonemapping, Vignette, WhiteBalance,
}

/// <summary>The parameters of the effects that are drawn.</summary>
public enum PostParameterName
{
    Intensity, Threshold, Scatter, Tint,                                    // of the bloom
    PostExposure, Contrast, Saturation, HueShift, ColorFilter,              // of the colour adjustments
    Smoothness, Color, Center,                                              // of the vignette, beside Intensity
}

/// <summary>One parameter of an effect. It applies as soon as it has a value.</summary>
[ForArchives]
public sealed class PostParameter
{
    /// <summary>Null if its file names none that is known.</summary>
    public PostParameterName? Name;
    public bool IsSet;

    public Vector4 Value
    {
        get;
        set => (field, IsSet) = (value, true);
    }

    /// <summary>A texture or another piece of content.</summary>
    public object? Reference;

    public float Number
    {
        get => Value.X;
        set => Value = new(value, 0, 0, 0);
    }

    public Color Color
    {
        get => new(Value.X, Value.Y, Value.Z, Value.W);
        set => Value = value.ToVector();
    }

    public PostParameter Copy() => (PostParameter)MemberwiseClone();
}

/// <summary>One effect with its parameters.</summary>
[ForArchives]
public class PostEffect
{
    /// <summary>Null if its file names none that is known; then it changes nothing.</summary>
    public PostEffectKind? Kind;
    public bool IsOn = true;
    public List<PostParameter> Parameters = [];

    /// <summary>The parameter of that name; created when it is missing.</summary>
    public PostParameter Get(PostParameterName name)
    {
        if (Find(name) is { } known) return known;
        var made = new PostParameter { Name = name };
        Parameters.Add(made);
        return made;
    }

    PostParameter? Find(PostParameterName name)
    {
        foreach (var parameter in Parameters)
            if (parameter.Name == name) return parameter;
        return null;
    }

    /// <summary>The value of a parameter, or another one while it has none.</summary>
    public float Number(PostParameterName name, float otherwise) => Find(name) is { IsSet: true } found ? found.Number : otherwise;
    internal Vector4 Vector(PostParameterName name, Vector4 otherwise) => Find(name) is { IsSet: true } found ? found.Value : otherwise;

    public PostEffect Copy() => new() { Kind = Kind, IsOn = IsOn, Parameters = Parameters.ConvertAll(parameter => parameter.Copy()) };
}

/// <summary>A set of effects, in order.</summary>
[ForArchives]
public sealed class PostProfile
{
    public string Name = "";
    public List<PostEffect> Effects = [];

    public PostEffect? Find(PostEffectKind kind)
    {
        foreach (var effect in Effects)
            if (effect.Kind == kind) return effect;
        return null;
    }

    public PostProfile Copy() => new() { Name = Name, Effects = Effects.ConvertAll(effect => effect.Copy()) };
}
