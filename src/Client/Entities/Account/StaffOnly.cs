namespace Everglow.Entities;

/// <summary>Shows its object only to players who have an access level.</summary>
[ForArchives, LooksOnly]
public sealed class StaffOnly : Component
{
    public int access = Access.Staff;
    /// <summary>Whether they also have to switch on developer mode.</summary>
    public bool inDevMode;

    protected override void OnCreated()
    {
        // Not only while enabled, for it has to come back.
        Player.AccessChanged.Add(Follow);
        DevMode.Changed.Add(Follow);
        Follow();
    }

    void Follow() => Object.IsActive = Entity.mainPlayer?.hasAccess(access) == true && (DevMode.IsOn || !inDevMode);

    protected override void OnDestroyed()
    {
        Player.AccessChanged.Remove(Follow);
        DevMode.Changed.Remove(Follow);
    }
}
