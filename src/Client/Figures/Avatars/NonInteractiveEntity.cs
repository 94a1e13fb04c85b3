using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.World;

namespace Everglow.Figures;

/// <summary>Makes NPCs without any action ignore clicks, except for developers.</summary>
public sealed class NonInteractiveEntity : Component
{
    readonly List<Collider> colliders = [], managed = [];
    readonly HashSet<Collider> handled = [];

    protected override void OnEnabled()
    {
        Hear(Game.OnDevMode, Changed);
        Apply();
    }

    protected override void OnLateUpdate()
    {
        colliders.Clear();
        Object.GetAllBelow(colliders, true);
        foreach (var collider in colliders)
        {
            if (!handled.Add(collider) || !collider.Enabled || collider.Object.GetAbove<NPCButton>(true) != null) continue;
            managed.Add(collider);
            collider.Enabled = Game.DevMode;
        }
    }

    void Apply()
    {
        for (int i = managed.Count - 1; i >= 0; i--)
            if (managed[i].IsAlive()) managed[i].Enabled = Game.DevMode;
            else managed.RemoveAt(i);
    }

    void Changed(bool showAll)
    {
        Apply();
        if (!Game.DevMode && Entity.mainPlayer is { } viewer && Object.Get<Targetable>()?.target is { } own && viewer.target == own) viewer.target = null;
    }
}
