using Everglow.Assets;

namespace Everglow.Entities;

/// <summary>The monster shape that an entity has taken, and the button over it.</summary>
public sealed record MonsterShape(AssetBundleData Bundle, string Linkage, string? ButtonIcon, int ButtonApopID)
{
    (int, string, string?, int) Key => (Bundle.ID, Linkage, ButtonIcon, ButtonApopID);

    public bool IsLike(MonsterShape? other) => Key == other?.Key;
}
