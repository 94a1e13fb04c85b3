using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Draws a soft shape, such as a beam or a shadow, on the sprite renderer beside it.</summary>
/// <remarks>Shapes that look alike share a texture.</remarks>
[LooksOnly, ForArchives]
public sealed partial class FakeSprite : Component
{
    /// <summary>A texture, and how many shapes use it.</summary>
    sealed class CacheEntry(TextureKey key)
    {
        public readonly TextureKey key = key;
        public readonly Texture texture = BakeTexture(key);
        public int refCount;
    }

    /// <summary>Paints the waiting shapes, a few in each frame.</summary>
    [LooksOnly]
    sealed class GenerationRunner : Component
    {
        protected override void OnUpdate()
        {
            for (int baked = 0; baked < MaxBakesPerFrame && pendingGeneration.TryDequeue(out var next);)
            {
                if (!next.IsAlive()) continue;
                if (!TryGetLiveEntry(next.BuildKey(), out _)) baked++;
                next.Generate();
            }
            if (pendingGeneration.Count > 0) return;
            Object.Destroy();
            runner = null;
        }
    }

    const int MaxBakesPerFrame = 4;

    static readonly Dictionary<TextureKey, CacheEntry> cache = [];
    static readonly Queue<FakeSprite> pendingGeneration = [];
    static GenerationRunner? runner;

    SpriteRenderer? spriteRenderer;
    CacheEntry? cachedEntry;
    Sprite? sprite;

    public Color color { get; set { field = value; ApplyColor(); } } = Color.White;
    public float opacity { get; set { field = value; ApplyColor(); } } = 1;
    public SpriteForm form;
    /// <summary>Half its width and height, in world units.</summary>
    public Vector2 radius = new(0.5f);
    /// <summary>Where it is opaque, from 0 0 (upper left) to 1 1.</summary>
    [FormerName("center")] public Vector2 falloffOrigin = new(0.5f);
    /// <summary>How fast it fades from there to its edge; at 0 it does not.</summary>
    public float falloff;
    /// <summary>Turns an ellipse with its cuts, in degrees.</summary>
    public float rotation;
    public List<Cut> cuts = [];
    /// <summary>Whether it may appear some frames later, so that a room with many shapes opens without delay.</summary>
    public bool deferGeneration = true;

    internal static int TextureCount => cache.Count;

    protected override void OnCreated()
    {
        if (deferGeneration) Enqueue();
        else Generate();
    }

    protected override void OnDestroyed() => ReleaseCachedEntry();

    void Enqueue()
    {
        pendingGeneration.Enqueue(this);
        if (!runner.IsAlive()) runner = new SceneObject("FakeSprite Generation Runner").Add<GenerationRunner>();
    }

    /// <summary>Shows the shape as it is set now.</summary>
    public void Generate()
    {
        ReleaseCachedEntry();
        spriteRenderer ??= Object.Get<SpriteRenderer>();
        if (spriteRenderer == null) return;
        var key = BuildKey();
        if (!TryGetLiveEntry(key, out var entry)) cache[key] = entry = new(key);
        entry.refCount++;
        cachedEntry = entry;
        sprite = new(entry.texture, new(0, 0, Resolution, Resolution), new(0.5f), 1);
        ApplyColor();
        spriteRenderer.Sprite = sprite;
        spriteRenderer.Mode = DrawMode.Sliced;
        spriteRenderer.Size = Vector2.Max(2 * radius * PatternExtent(key), new(Least));
    }

    void ReleaseCachedEntry()
    {
        if (spriteRenderer.IsAlive() && spriteRenderer.Sprite == sprite) spriteRenderer.Sprite = null;
        sprite = null;
        if (cachedEntry is not { } entry) return;
        cachedEntry = null;
        if (--entry.refCount > 0) return;
        if (cache.GetValueOrDefault(entry.key) == entry) cache.Remove(entry.key);
        entry.texture.Destroy();
    }

    static bool TryGetLiveEntry(in TextureKey key, [NotNullWhen(true)] out CacheEntry? entry) =>
        cache.TryGetValue(key, out entry) && entry.texture.IsAlive();

    // Without cuts its size is no part of how it looks, so plain shapes of all sizes share a texture.
    internal TextureKey BuildKey()
    {
        var active = ActiveCuts();
        bool isTurned = form == SpriteForm.Ellipse && rotation != 0;
        return new(form, falloff, falloffOrigin, isTurned ? rotation : 0,
            isTurned && radius.LengthSquared() > 0.0001f ? Vector2.Normalize(radius) : Vector2.One,
            active, active.Length > 0 ? radius : default, CutsPaintColor(active) ? color.WithAlpha(1) : Color.White);
    }

    // Copies, since the keys of the cache must not change with the shape.
    Cut[] ActiveCuts() => [.. from cut in cuts where cut.width > 0 select cut with { }];

    static bool CutsPaintColor(Cut[] cuts) => cuts.Any(static cut => cut.color.A > 0);

    // A cut that paints needs the shape's own colour in the texture; the renderer can only tint both.
    void ApplyColor()
    {
        if (cachedEntry is not { } entry || !spriteRenderer.IsAlive()) return;
        bool isBaked = CutsPaintColor(entry.key.cuts);
        if (isBaked && entry.key.baseColor != color.WithAlpha(1)) Generate();
        else spriteRenderer.Color = (isBaked ? Color.White : color).WithAlpha(color.A * opacity);
    }
}
