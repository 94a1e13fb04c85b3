using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Shows a living copy of a player in a window.</summary>
public sealed class UIDisplayHero : Component
{
    [Required] public RawImage image = null!;
    /// <summary>Half the height that is seen, in world units.</summary>
    public float view = 5.6f;
    /// <summary>The position of the feet.</summary>
    public Vector2 feet = new(-0.3f, -4.3f);

    ModelStage? stage;

    /// <summary>Copies a player with everything that he wears. His pet stays in the world.</summary>
    public void Show(Player targetPlayer)
    {
        var worn = new Dictionary<EquipSpots, EquipItem>(targetPlayer.equips ?? []);
        worn.Remove(EquipSpots.Pet);
        stage ??= new(image, view);
        stage.ShowPlayer(targetPlayer, worn, 1, feet);
    }

    protected override void OnUpdate() => stage?.FitPicture();
    protected override void OnDestroyed() => stage?.Dispose();
}
