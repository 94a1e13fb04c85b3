using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Houses;

// The statue of a player shows its own art until his picture is there.
public sealed partial class HouseItemInstance
{
    readonly WebPicture likeness = new();
    int character;

    protected override void OnEnabled() => Hear(StatuePictures.Changed, changed =>
    {
        if (changed == character) LoadLikeness();
    });

    protected override void OnDestroyed() => likeness.Clear();

    void ShowCharacter(string? meta)
    {
        if (int.TryParse(Item.StatueCidOf(meta), out character)) LoadLikeness();
    }

    void LoadLikeness() => likeness.Load(StatuePictures.AddressOf(character), picture =>
    {
        if (picture != null) ApplyLoadedSprite(picture);
    });

    /// <summary>Shows a picture as large as the one that it replaces. The pointer finds it anywhere in its rectangle.</summary>
    void ApplyLoadedSprite(Sprite picture)
    {
        if (sr.Sprite is not { } art) return;
        sr.Sprite = new(picture.Texture, picture.Area, art.Pivot, picture.Area.Height / art.Size.Y);
        outlineCache[sr.Sprite] = Task.FromResult(BoxOutline(sr.Sprite));
        if (col.Enabled) ApplyOutline();
    }
}
