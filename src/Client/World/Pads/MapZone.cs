using Everglow.Engine.Physics;

namespace Everglow.World;

/// <summary>Part of the ground that does something when the player steps on it.</summary>
public abstract class MapZone : Component, ITrigger
{
    protected override void OnEnabled()
    {
        Object.Layer = Layers.Find("Level");
        Transform.Position = Transform.Position with { Z = 2 };
        if (Object.Get<Collider>() is { } area) (area.IsTrigger, area.Enabled) = (true, true);
    }

    static bool IsPlayer(Collider other) => Entity.mainPlayer is { } player && other.Object == player.eGO;

    void ITrigger.Enter(Collider other)
    {
        if (IsPlayer(other)) OnPlayerEnter();
        else OnOtherEnter(other);
    }

    void ITrigger.Stay(Collider other) { }

    void ITrigger.Exit(Collider other)
    {
        if (IsPlayer(other)) OnPlayerLeave();
    }

    protected abstract void OnPlayerEnter();
    protected virtual void OnPlayerLeave() { }
    protected virtual void OnOtherEnter(Collider other) { }
}
