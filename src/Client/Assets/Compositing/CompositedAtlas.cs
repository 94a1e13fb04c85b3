using Everglow.Core.Util;
using Everglow.Engine.Graphics;
using Everglow.Entities.Avatars;

namespace Everglow.Assets.Compositing;

/// <summary>An armour's pictures in somebody's colours. All who wear the same in the same colours share it.</summary>
public sealed class CompositedAtlas
{
    static readonly Dictionary<(Texture Atlas, EntityArmorColor Colors), CompositedAtlas> Known = [];

    readonly (Texture, EntityArmorColor) key;
    readonly Dictionary<Sprite, Sprite> sprites = [];
    int users;

    public Texture Picture { get; }
    public bool IsReady { get; private set; }
    public static int Count => Known.Count;

    CompositedAtlas(ItemSlots armor, Texture atlas, EntityArmorColor colors)
    {
        key = (atlas, colors);
        Picture = new Texture(atlas.Width, atlas.Height, mipmaps: true);
        var request = new CompositorRequest(Picture);
        foreach (var part in armor.slots)
        {
            if (part.sprite is not { } sprite) continue;
            var at = new Rect(sprite.Area.X, sprite.Area.Y, sprite.Area.Width, sprite.Area.Height);
            request.tasks.Add(part.CCMask is { } mask ? new CompositorTaskArmorColorMask(at, mask, atlas, colors) : new CompositorTaskSprite(at, atlas));
        }
        // By the time its turn comes they are there.
        atlas.Prepare();
        armor.slots[0].CCMask?.Prepare();
        request.Complete += () => IsReady = true;
        request.Composite();
    }

    /// <summary>The one for these pictures and colours; give it back with <see cref="Release"/>.</summary>
    public static CompositedAtlas Get(ItemSlots armor, EntityArmorColor colors)
    {
        var atlas = armor.slots[0].sprite!.Texture;
        if (!Known.TryGetValue((atlas, colors), out var found) || !found.Picture.IsAlive()) Known[(atlas, colors)] = found = new(armor, atlas, colors);
        found.users++;
        return found;
    }

    /// <summary>The same part on the coloured picture.</summary>
    public Sprite SpriteFor(Sprite original)
    {
        if (!sprites.TryGetValue(original, out var made)) sprites[original] = made = new(Picture, original.Area, original.Pivot, original.PixelsPerUnit);
        return made;
    }

    /// <summary>Whoever still holds one goes on with it, but nobody else gets it.</summary>
    internal static void ForgetAll() => Known.Clear();

    public void Release()
    {
        if (--users > 0) return;
        if (Known.GetValueOrDefault(key) == this) Known.Remove(key);
        Picture.Destroy();
    }
}
