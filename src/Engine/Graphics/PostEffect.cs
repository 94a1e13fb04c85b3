using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>The kinds of post effects. Bloom, colour adjustments and vignette are drawn; the others are kept for content only.</summary>
public enum PostEffectKind
{
    Bloom, ChannelMixer, ChromaticAberration, ColorAdjustments, ColorCurves, DepthOfField, FilmGrain, LensDistortion,
    LiftGammaGain, MotionBlur, PaniniProjection, ShadowsMidtonesHighlights, SplitToning, Tonemapping, Vignette, WhiteBalance,
}

/// <summary>One parameter of an effect; it applies only while it is set.</summary>
public sealed class PostParameter
{
    public string Name = "";
    public bool IsSet = true;
    public Vector4 Value;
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

/// <summary>One effect with its parameters by name.</summary>
public sealed class PostEffect
{
    public PostEffectKind Kind;
    public bool IsOn = true;
    public List<PostParameter> Parameters = [];

    /// <summary>The parameter of that name; created when it is missing.</summary>
    public PostParameter Get(string name)
    {
        if (Find(name) is { } known) return known;
        var made = new PostParameter { Name = name, IsSet = false };
        Parameters.Add(made);
        return made;
    }

    public void Set(string name, float value) => (Get(name).Number, Get(name).IsSet) = (value, true);
    public void Set(string name, Color value) => (Get(name).Color, Get(name).IsSet) = (value, true);

    PostParameter? Find(string name)
    {
        foreach (var parameter in Parameters)
            if (parameter.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) return parameter;
        return null;
    }

    internal float Number(string name, float otherwise) => Find(name) is { IsSet: true } found ? found.Number : otherwise;
    internal Vector4 Vector(string name, Vector4 otherwise) => Find(name) is { IsSet: true } found ? found.Value : otherwise;

    public PostEffect Copy() => new() { Kind = Kind, IsOn = IsOn, Parameters = Parameters.ConvertAll(parameter => parameter.Copy()) };
}

/// <summary>A set of effects, in order.</summary>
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
}
