using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Makes NPCs without any action ignore clicks, except for developers.</summary>
[ForArchives]
public sealed class NonInteractiveEntity : Component
{
    readonly List<Collider> colliders = [], managed = [];
    readonly HashSet<Collider> handled = [];

    protected override void OnEnabled()
    {
        Hear(DevMode.Changed, Changed);
        Apply();
    }

    protected override void OnLateUpdate()
    {
        colliders.Clear();
        Object.GetAllBelow(colliders, true);
        foreach (var collider in colliders)
        {
            if (!handled.Add(collider) || !collider.Enabled) continue;
            managed.Add(collider);
            collider.Enabled = DevMode.IsOn;
        }
    }

    void Apply()
    {
        for (int i = managed.Count - 1; i >= 0; i--)
            if (managed[i].IsAlive()) managed[i].Enabled = DevMode.IsOn;
            else managed.RemoveAt(i);
    }

    void Changed()
    {
        Apply();
        if (!DevMode.IsOn && Entity.mainPlayer is { } viewer && Object.Get<Targetable>()?.target is { } own && viewer.target == own)
            viewer.target = null;
    }
}
