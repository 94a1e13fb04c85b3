using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.Toolbox;

/// <summary>The middle of a figure. The <see cref="NameplateOcclusionManager"/> knows whether somebody stands in front of it.</summary>
[ForArchives]
public sealed class NameplateCastTarget : Component
{
    public const string CastTargetName = "CastTarget";

    readonly List<SpriteRenderer> renderers = [];

    /// <summary>The target string of its entity.</summary>
    [CodeOnly] public string EntityKey { get; private set; } = "";
    public IReadOnlyList<SpriteRenderer> EntityRenderers => renderers;
    [CodeOnly] public SortingGroup? EntitySortingGroup { get; private set; }
    [CodeOnly] public Collider? SelfCollider { get; private set; }
    [CodeOnly] public SpriteRenderer? SelfRenderer { get; private set; }
    /// <summary>Whether it belongs to an entity.</summary>
    [CodeOnly] public bool IsCacheReady { get; private set; }

    protected override void OnCreated()
    {
        (SelfCollider, SelfRenderer) = (Object.Get<Collider>(), Object.Get<SpriteRenderer>());
        RefreshCache();
    }

    protected override void OnEnabled() => NameplateOcclusionManager.RegisterCastTarget(this);
    protected override void OnDisabled() => NameplateOcclusionManager.UnregisterCastTarget(this);

    /// <summary>Finds its entity and what that is drawn with; again after a change of clothes.</summary>
    public void RefreshCache()
    {
        renderers.Clear();
        (IsCacheReady, EntityKey, EntitySortingGroup) = (false, "", null);
        if (Entity.BodyOf(Transform) is not { } body) return;
        body.GetAllBelow(renderers, true);
        (IsCacheReady, EntityKey, EntitySortingGroup) = (true, body.Name, body.GetBelow<SortingGroup>(true));
    }
}
