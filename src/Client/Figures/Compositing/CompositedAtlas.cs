using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>An armour's textures in one set of colours. All figures with the same armour and colours share it.</summary>
public sealed class CompositedAtlas
{
    /// <summary>The same parts in the same colours give the same texture. Other armours may use the same atlas.</summary>
    sealed class Look(ItemSlots armor, EntityArmorColor colors) : IEquatable<Look>
    {
        readonly EntityArmorColor colors = colors;
        readonly (Sprite? Sprite, Sprite? Mask)[] parts = [.. armor.slots.Select(part => (part.sprite, part.Mask))];

        /// <summary>What has to be drawn. Made anew for each drawing, which is seldom more than one.</summary>
        public IEnumerable<CompositorTask> Tasks(Texture atlas)
        {
            foreach (var (sprite, mask) in parts)
            {
                if (sprite == null) continue;
                var at = new Rect(sprite.Area.X, sprite.Area.Y, sprite.Area.Width, sprite.Area.Height);
                yield return mask == null ? new CompositorTaskSprite(at, atlas)
                    : new CompositorTaskArmorColorMask(at, mask.Texture, atlas, colors);
            }
        }

        public bool Equals(Look? other) => other != null && colors.Equals(other.colors) && parts.AsSpan().SequenceEqual(other.parts);
        public override bool Equals(object? other) => Equals(other as Look);
        public override int GetHashCode() => HashCode.Combine(colors, parts.Length, parts[0], parts[^1]);
    }

    static readonly Dictionary<Look, CompositedAtlas> Known = [];
    static readonly List<CompositedAtlas> OnCopiesOnly = [];

    readonly Look look;
    readonly Texture atlas;
    readonly Dictionary<Sprite, Sprite> sprites = [];
    readonly List<Action> waiting = [];
    readonly List<SceneObject> copies = [];
    int users;
    bool isDrawing;

    public Texture Picture { get; }
    public bool IsReady { get; private set; }
    /// <summary>Whether composing failed, so that it stays empty.</summary>
    public bool IsBlank { get; private set; }
    public static int Count => Known.Count;

    CompositedAtlas(ItemSlots armor, Look look)
    {
        this.look = look;
        atlas = armor.slots.First(part => part.sprite != null).sprite!.Texture;
        foreach (var part in armor.slots)
            if (part.sprite is { } sprite && sprite.Texture != atlas)
                Log.Warning($"the part '{sprite.Name}' is shown wrongly: all parts of an outfit must lie on one picture");
        // Loads the textures in advance.
        atlas.Prepare();
        armor.slots[0].CCMask?.Prepare();
        Picture = new Texture(atlas.Width, atlas.Height, mipmaps: true) { Redraw = Draw };
        Draw();
    }

    void Draw()
    {
        if (isDrawing || !atlas.IsAlive()) return;
        isDrawing = true;
        var request = new CompositorRequest(Picture);
        request.tasks.AddRange(look.Tasks(atlas));
        request.Complete += () => Finish(request.hasFailed);
        request.Composite();
    }

    void Finish(bool hasFailed)
    {
        (IsReady, IsBlank, isDrawing) = (true, hasFailed, false);
        if (hasFailed) Forget();
        foreach (var then in waiting) Host.Current.Post(then);
        waiting.Clear();
    }

    /// <summary>The shared one for these textures and colours; give it back with <see cref="Release"/>.</summary>
    /// <param name="armor">Has at least one part with a texture.</param>
    public static CompositedAtlas Get(ItemSlots armor, EntityArmorColor colors)
    {
        EndWithCopies();
        var look = new Look(armor, colors);
        if (!Known.TryGetValue(look, out var found) || !found.Picture.IsAlive()) Known[look] = found = new(armor, look);
        found.users++;
        return found;
    }

    /// <summary>Always continues in a later frame, so that everything else is on when the figure shows.</summary>
    public void WhenReady(Action then)
    {
        if (IsReady) Host.Current.Post(then);
        else waiting.Add(then);
    }

    /// <summary>The same part on the coloured texture.</summary>
    public Sprite SpriteFor(Sprite original)
    {
        if (!sprites.TryGetValue(original, out var made))
            sprites[original] = made = new(Picture, original.Area, original.Pivot, original.PixelsPerUnit);
        return made;
    }

    /// <summary>Figures that hold one keep it, but new ones compose their own.</summary>
    internal static void ForgetAll() => Known.Clear();

    void Forget()
    {
        if (Known.GetValueOrDefault(look) == this) Known.Remove(look);
    }

    /// <summary>Also keeps it while this copy of a figure exists.</summary>
    /// <remarks>An object that was never enabled gets no callback when it is destroyed, so the copies are checked.</remarks>
    public void KeepFor(SceneObject copy)
    {
        copies.RemoveAll(static former => !former.IsAlive());
        copies.Add(copy);
    }

    static void EndWithCopies()
    {
        if (OnCopiesOnly.Count == 0) return;
        var all = OnCopiesOnly.ToArray();
        OnCopiesOnly.Clear();
        foreach (var atlas in all)
            if (atlas.users == 0) atlas.End();
    }

    public void Release()
    {
        if (--users == 0) End();
    }

    void End()
    {
        copies.RemoveAll(copy => !copy.IsAlive());
        if (copies.Count > 0)
        {
            OnCopiesOnly.Add(this);
            return;
        }
        Forget();
        Picture.Destroy();
    }
}
