using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Whether a renderer keeps inside or outside of the sprite masks.</summary>
public enum MaskMode { None, Inside, Outside }

/// <summary>Something drawn in the world.</summary>
public abstract class Renderer : Drawable
{
    Color color = Color.White;
    Material? ownMaterial;
    int seenAt = -2;

    public Color Color
    {
        get => color;
        set => (color, Packed) = (value, value.Packed);
    }

    /// <summary>Shared with others, unless it comes from <see cref="OwnMaterial"/>.</summary>
    public Material? Material { get; set; }
    public MaskMode Mask { get; set; }
    /// <summary>The upright rectangle that it covers in the world.</summary>
    public virtual Rect Bounds => default;
    /// <summary>Raised when it comes into view.</summary>
    public Signal Shown { get; } = new();
    /// <summary>Whether a camera saw it when the last picture was drawn.</summary>
    public bool IsVisible => IsOn && seenAt >= Clock.Frame - 1;

    internal uint Packed { get; private set; } = uint.MaxValue;
    internal MaterialValues? Overrides { get; private set; }

    /// <summary>The material of this renderer alone; the first call makes a copy.</summary>
    public Material OwnMaterial()
    {
        if (ownMaterial == null || ownMaterial != Material) Material = ownMaterial = Material?.Copy() ?? new();
        return ownMaterial;
    }

    /// <summary>Puts a value over the material's, for this renderer only.</summary>
    public void Override(string name, float value) => Override(name, new MaterialValue(new(value, 0, 0, 0)));
    public void Override(string name, Vector4 value) => Override(name, new MaterialValue(value));
    public void Override(string name, Color value) => Override(name, new MaterialValue(value.ToVector()));
    /// <summary>The name "_MainTex" stands for the picture itself.</summary>
    public void Override(string name, Texture? value) => Override(name, new MaterialValue(default, null, value));

    void Override(string name, MaterialValue value) => (Overrides ??= new()).Set(name, value);

    public void ClearOverrides() => Overrides = null;

    /// <summary>The picture that an override or else the material puts in place of its own.</summary>
    private protected Texture PictureOr(Texture? own)
    {
        if (Overrides != null && Overrides.TryGet("_MainTex", out var value) && value.Texture.IsAlive()) return value.Texture;
        if (own != null) return own;
        return Material != null && Material.Values.TryGet("_MainTex", out value) && value.Texture.IsAlive() ? value.Texture : Texture.White;
    }

    internal override bool IsOverAll => Ground is { IsOverlay: true };

    internal bool CheckView(in Rect view, int frame)
    {
        var bounds = Bounds;
        if (!(bounds.X <= view.X + view.Width && bounds.X + bounds.Width >= view.X && bounds.Y <= view.Y + view.Height && bounds.Y + bounds.Height >= view.Y)) return false;
        if (seenAt < frame - 1) Views.JustShown.Add(this);
        seenAt = frame;
        return true;
    }

    /// <summary>The upright rectangle round a turned one.</summary>
    private protected static Rect Cover(in Matrix3x2 place, in Rect local)
    {
        float halfX = local.Width / 2, halfY = local.Height / 2, x = local.X + halfX, y = local.Y + halfY;
        float wide = MathF.Abs(place.M11 * halfX) + MathF.Abs(place.M21 * halfY), tall = MathF.Abs(place.M12 * halfX) + MathF.Abs(place.M22 * halfY);
        return new(x * place.M11 + y * place.M21 + place.M31 - wide, x * place.M12 + y * place.M22 + place.M32 - tall, wide * 2, tall * 2);
    }
}
