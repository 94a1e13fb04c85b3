using Everglow.Assets.Compositing;
using Everglow.Engine.Graphics;

namespace Everglow.Entities.Avatars;

/// <summary>Something to wear, drawn as one picture in its owner's colours.</summary>
sealed class DrawnClothes
{
    CompositedAtlas? shown, coming;
    Routine? drawing;

    public Texture? Picture => shown?.Picture;

    /// <summary>Draws the parts and then shows them; what is seen now stays until then.</summary>
    public void Draw(CustomizableCharacter figure, ItemSlots list, Func<SpriteSlot, SpriteRenderer?> find, Action? done)
    {
        drawing?.Stop();
        drawing = null;
        if (list.slots is [{ sprite: not null }, ..]) drawing = figure.Run(Steps(figure, list, find, done));
    }

    IEnumerator<Wait> Steps(CustomizableCharacter figure, ItemSlots list, Func<SpriteSlot, SpriteRenderer?> find, Action? done)
    {
        coming?.Release();
        var next = coming = CompositedAtlas.Get(list, figure.ArmorColor);
        // At least one frame in any case, so that everything else is on when the figure shows.
        do yield return Wait.NextFrame;
        while (!next.IsReady);
        shown?.Release();
        (shown, coming) = (next, null);
        foreach (var part in list.slots)
            if (part.sprite != null && find(part) is { } renderer) (renderer.Sprite, renderer.Material) = (next.SpriteFor(part.sprite), null);
        done?.Invoke();
    }

    public void Release()
    {
        drawing?.Stop();
        shown?.Release();
        coming?.Release();
        (drawing, shown, coming) = (null, null, null);
    }
}
