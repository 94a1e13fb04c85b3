using Everglow.Ui;

namespace Everglow.World;

/// <summary>Shows the player what he can use or where he can go, and disappears with the HUD.</summary>
[ForArchives]
public sealed class WorldPrompt : Component
{
    protected override void OnEnabled()
    {
        Hear(GameHold.Changed, _ => Apply());
        Apply();
    }

    void Apply() => Object.IsHidden = GameHold.Has(Held.Hud);
}
