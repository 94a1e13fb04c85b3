using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>The sign of the currency in which an item is paid.</summary>
[ForArchives]
public sealed class CurrencySign : Component
{
    [Required] public Sprite? gold, glintmarks;

    public void Show(Item item)
    {
        Object.IsActive = !item.isTrait;               // traits are paid with slots of a gem
        Object.Get<Image>()!.Sprite = item.Coins ? glintmarks : gold;
    }
}
