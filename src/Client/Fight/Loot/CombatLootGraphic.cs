using Everglow.Engine.Graphics;

namespace Everglow.Fight;

/// <summary>The bag of a dropped item: one of several shapes, in the color of its rarity.</summary>
public sealed class CombatLootGraphic : Component
{
    static readonly Color[] colors =
    [
        new(0.632f, 0.632f, 0.632f), Color.White, new(0.107f, 0.906f, 0.391f), new(0.146f, 0.602f, 1),
        new(0.797f, 0.145f, 1), new(1, 0.649f, 0), new(0.982f, 1, 0),
    ];

    [Required] public SpriteRenderer lootGraphicObj = null!, lootGraphicOutlineObj = null!;
    /// <summary>The shapes, and behind each its outline.</summary>
    public List<Sprite> graphics = [];
    /// <summary>What shines in the color of the rarity.</summary>
    public List<SpriteRenderer> colorGameObjects = [];
    public ParticleSystem? particle;

    public void Show(LootRarities rarity)
    {
        int shape = Random.Shared.Next(graphics.Count / 2) * 2;
        (lootGraphicObj.Sprite, lootGraphicOutlineObj.Sprite) = (graphics[shape], graphics[shape + 1]);
        foreach (var glow in colorGameObjects) glow.Color = colors[(int)rarity] with { A = glow.Color.A };
        if (particle != null) particle.StartColor = colors[(int)rarity];
    }
}
