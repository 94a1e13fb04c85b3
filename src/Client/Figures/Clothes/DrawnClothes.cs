using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Something to wear, drawn as one picture in its owner's colours.</summary>
sealed class DrawnClothes
{
    CompositedAtlas? shown, coming;
    int turn;

    public Texture? Picture => shown?.Picture;

    /// <summary>Draws the parts and then shows them; what is seen now stays until then.</summary>
    /// <param name="done">Told at the end whether there is a picture; a newer drawing takes the place of this one without a word.</param>
    public void Draw(CustomizableCharacter figure, ItemSlots list, Func<SpriteSlot, SpriteRenderer?> find, Action<bool>? done)
    {
        int own = ++turn;
        var former = coming;
        coming = null;
        if (list.slots.Exists(part => part.sprite != null))
        {
            var next = coming = CompositedAtlas.Get(list, figure.ArmorColor);
            // Not a routine of the figure: it may be switched off meanwhile.
            next.WhenReady(() =>
            {
                if (own == turn && figure.IsAlive()) Show(next, list, find, done);
            });
        }
        else done?.Invoke(false);
        former?.Release();
    }

    void Show(CompositedAtlas next, ItemSlots list, Func<SpriteSlot, SpriteRenderer?> find, Action<bool>? done)
    {
        shown?.Release();
        (shown, coming) = (next, null);
        if (!next.IsBlank)
            foreach (var part in list.slots)
                if (part.sprite != null && find(part) is { } renderer) (renderer.Sprite, renderer.Material) = (next.SpriteFor(part.sprite), null);
        done?.Invoke(!next.IsBlank);
    }

    public void KeepFor(SceneObject copy) => shown?.KeepFor(copy);

    public void Release()
    {
        turn++;
        shown?.Release();
        coming?.Release();
        (shown, coming) = (null, null);
    }
}
