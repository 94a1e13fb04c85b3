using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Clothes composed as one texture in their owner's colours.</summary>
sealed class DrawnClothes
{
    CompositedAtlas? shown, coming;
    int turn;

    public Texture? Picture => shown?.Picture;

    /// <summary>Composes the parts and then shows them; the present texture stays until then.</summary>
    /// <param name="done">Called at the end with whether there is a texture; not called if a newer call replaces this one.</param>
    public void Draw(CustomizableCharacter figure, ItemSlots list, Func<SpriteSlot, SpriteRenderer?> find, Action<bool>? done)
    {
        int own = ++turn;
        var former = coming;
        coming = null;
        if (list.slots.Exists(part => part.sprite != null))
        {
            var next = coming = CompositedAtlas.Get(list, figure.ArmorColor);
            // Not a routine of the figure, which may be disabled meanwhile.
            next.WhenReady(() =>
            {
                if (own == turn && figure.IsAlive()) Show(next, figure, list, find, done);
            });
        }
        else done?.Invoke(false);
        former?.Release();
    }

    void Show(CompositedAtlas next, CustomizableCharacter figure, ItemSlots list, Func<SpriteSlot, SpriteRenderer?> find,
        Action<bool>? done)
    {
        shown?.Release();
        (shown, coming) = (next, null);
        if (!next.IsBlank)
            foreach (var part in list.slots)
            {
                if (part.sprite == null || find(part) is not { } renderer) continue;
                figure.Forget(renderer.Material);
                (renderer.Sprite, renderer.Material) = (next.SpriteFor(part.sprite), null);
            }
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
