using System.Numerics;
using System.Runtime.CompilerServices;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

/// <summary>Whether a renderer is drawn only inside or only outside of the sprite masks.</summary>
public enum MaskMode { None, Inside, Outside }

/// <summary>Something drawn in the world.</summary>
public abstract class Renderer : Drawable
{
    Color color = Color.White;
    Material? ownMaterial;
    Signal? shown;
    int seenAt = -2;

    public Color Color
    {
        get => color;
        set => (color, Packed) = (value, value.Packed);
    }

    /// <summary>Shared with other renderers, unless it comes from <see cref="OwnMaterial"/>.</summary>
    public Material? Material { get; set; }
    public MaskMode Mask { get; set; }
    /// <summary>Its axis-aligned bounds in the world.</summary>
    public virtual Rect Bounds => default;
    /// <summary>Raised when a camera begins to see it.</summary>
    public Signal Shown => shown ??= new();
    /// <summary>Whether a camera saw it in the last frame.</summary>
    public bool IsVisible => IsOn && seenAt >= Clock.Frame - 1;

    internal uint Packed { get; private set; } = uint.MaxValue;
    internal MaterialValues? Overrides { get; private set; }

    /// <summary>A material for this renderer only; the first call copies the shared one.</summary>
    public Material OwnMaterial()
    {
        if (ownMaterial == null || ownMaterial != Material) Material = ownMaterial = Material?.Copy() ?? new();
        return ownMaterial;
    }

    /// <summary>Overrides a value of the material, for this renderer only.</summary>
    public void Override(string name, float value) => Override(name, new MaterialValue(new(value, 0, 0, 0)));
    public void Override(string name, Vector4 value) => Override(name, new MaterialValue(value));
    public void Override(string name, Color value) => Override(name, new MaterialValue(value.ToVector()));
    /// <summary>The name "_MainTex" replaces the renderer's own texture.</summary>
    public void Override(string name, Texture? value) => Override(name, new MaterialValue(default, null, value));

    void Override(string name, MaterialValue value) => (Overrides ??= new()).Set(name, value);

    /// <summary>The texture of an override or of the material, else the renderer's own.</summary>
    private protected Texture PictureOr(Texture? own)
    {
        if (Overrides != null && Overrides.TryGet("_MainTex", out var value) && value.Texture.IsAlive()) return value.Texture;
        if (own != null) return own;
        return Material != null && Material.Values.TryGet("_MainTex", out value) && value.Texture.IsAlive() ? value.Texture : Texture.White;
    }

    internal bool CheckView(in Rect view, int frame)
    {
        var bounds = Bounds;
        if (!(bounds.X <= view.X + view.Width && bounds.X + bounds.Width >= view.X && bounds.Y <= view.Y + view.Height
            && bounds.Y + bounds.Height >= view.Y) || !Overdraw.Takes(this, bounds))
            return false;
        if (shown != null && seenAt < frame - 1) Views.JustShown.Add(this);
        seenAt = frame;
        return true;
    }

    /// <summary>The axis-aligned bounds of a rotated rectangle.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private protected static Rect Cover(in Matrix3x2 place, in Rect local)
    {
        float halfX = local.Width / 2, halfY = local.Height / 2, x = local.X + halfX, y = local.Y + halfY;
        float wide = MathF.Abs(place.M11 * halfX) + MathF.Abs(place.M21 * halfY),
            tall = MathF.Abs(place.M12 * halfX) + MathF.Abs(place.M22 * halfY);
        return new(x * place.M11 + y * place.M21 + place.M31 - wide, x * place.M12 + y * place.M22 + place.M32 - tall, wide * 2, tall * 2);
    }
}
