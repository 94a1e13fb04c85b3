/*
 * Keeps a screen rectangle and a sort key for each registered cast target, and answers from these
 * whether a figure is covered. Targets register and unregister themselves as they are enabled and
 * disabled. OnUpdate refreshes a slice of the list per frame through LookAt, which calls RectOf
 * and KeyOf. IsCastTargetCovered only reads the stored results, so its answer can be a few frames
 * old.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Toolbox;

/// <summary>Knows which entities stand behind others on the screen. It looks at a few of them in each frame, in turn.</summary>
[ForArchives]
public sealed class NameplateOcclusionManager : Singleton<NameplateOcclusionManager>
{
    /// <summary>How something is sorted on the screen: by layer, then order, then height.</summary>
    public readonly record struct VisualSortKey(int sortingLayerValue, int sortingOrder, float worldY);

    /// <summary>What was seen of an entity; empty if it cannot be seen.</summary>
    readonly record struct OccluderRect(NameplateCastTarget? ownerCastTarget, Entity? ownerEntity, Rect rect, VisualSortKey sortKey);

    static readonly string[] layers = [.. SortingLayers.Names];

    /// <summary>The part of a figure's size that counts; its sides are mostly air.</summary>
    public float spriteWidthMultiplier = 0.5f, spriteHeightMultiplier = 1;
    public int rectsPerFrame = 8;

    /// <summary>
    /// Parallel lists: occluderRects[i] belongs to castTargets[i], so both must grow and shrink
    /// together.
    /// </summary>
    readonly List<NameplateCastTarget> castTargets = [];
    readonly List<OccluderRect> occluderRects = [];
    int batchCursor;

    public static void RegisterCastTarget(NameplateCastTarget target)
    {
        if (Instance is not { } manager || manager.castTargets.Contains(target)) return;
        manager.castTargets.Add(target);
        // An empty entry has no owner, so it counts as neither covered nor covering until the
        // first look.
        manager.occluderRects.Add(default);
    }

    public static void UnregisterCastTarget(NameplateCastTarget target)
    {
        if (Instance is not { } manager || manager.castTargets.IndexOf(target) is not (>= 0 and var at)) return;
        manager.castTargets.RemoveAt(at);
        manager.occluderRects.RemoveAt(at);
        if (manager.batchCursor >= manager.castTargets.Count) manager.batchCursor = 0;
    }

    protected override void OnUpdate()
    {
        // An empty list must stop here, because its count is the divisor below.
        if (castTargets.Count == 0 || Camera.Main is not { } camera || Entity.mainPlayer == null) return;
        int looks = Math.Min(rectsPerFrame, castTargets.Count);
        // With 20 targets and 8 looks, successive frames take 0-7, 8-15, then 16-19 and 0-3, which
        // leaves the cursor at 4.
        for (int k = 0; k < looks; k++)
        {
            int at = (batchCursor + k) % castTargets.Count;
            occluderRects[at] = LookAt(castTargets[at], camera);
        }
        batchCursor = (batchCursor + looks) % castTargets.Count;
    }

    OccluderRect LookAt(NameplateCastTarget target, Camera camera)
    {
        // Returning default overwrites the old entry, so a hidden or lost figure stops covering
        // others at its next look.
        if (!target.IsAlive() || !target.IsCacheReady || !target.Object.IsActiveInScene) return default;
        if (Entity.Nearby(target.EntityKey) is not { } owner || !owner.eGO.IsAlive() || !owner.inSameFrame()) return default;
        return new(target, owner, RectOf(target, camera), KeyOf(target, owner.eGO));
    }

    static bool IsDrawn(SpriteRenderer it) => it.IsAlive() && it.Enabled && it.Object.IsActiveInScene;

    /// <summary>
    /// Tries the union of the drawn sprites, scaled by the multipliers, then the target's own
    /// collider or renderer at full size, and last a 2 by 2 square around its position.
    /// </summary>
    Rect RectOf(NameplateCastTarget target, Camera camera)
    {
        Rect? all = null;
        foreach (var sprite in target.EntityRenderers)
            if (IsDrawn(sprite)) all = all?.Including(sprite.Bounds) ?? sprite.Bounds;
        var place = target.Transform.WorldPosition;
        if (all is { } figure) return ToScreen(camera, figure, place.Z, new(spriteWidthMultiplier, spriteHeightMultiplier));
        if ((target.SelfCollider?.Bounds ?? target.SelfRenderer?.Bounds) is { } own) return ToScreen(camera, own, place.Z, Vector2.One);
        var at = camera.WorldToScreen(place);
        return at.Z < 0 ? default : new(at.X - 1, at.Y - 1, 2, 2);
    }

    static Rect ToScreen(Camera camera, Rect box, float depth, Vector2 share)
    {
        Vector3 low = camera.WorldToScreen(new(box.Min, depth)), high = camera.WorldToScreen(new(box.Max, depth));
        // A negative Z lies behind the camera, where the projected point is of no use; the empty
        // Rect fails the size test in IsCastTargetCovered.
        if (low.Z < 0 || high.Z < 0) return default;
        var half = new Vector2(high.X - low.X, high.Y - low.Y) / 2;
        var center = new Vector2(low.X, low.Y) + half;
        // Shrinks about the centre: corners at x 100 and 200 with a share of 0.5 give 125 to 175.
        // The share is held between 0.1 and 1.
        half *= Vector2.Clamp(share, new(0.1f), Vector2.One);
        return Rect.FromCorners(center - half, center + half);
    }

    static VisualSortKey KeyOf(NameplateCastTarget target, SceneObject body)
    {
        float height = body.Transform.WorldPosition.Y;
        // A sorting group decides for the whole figure; without one, the front-most drawn sprite
        // does.
        if (target.EntitySortingGroup.OrNull() is { } group) return new(Place(group), group.Order, height);
        (int Layer, int Order) front = default;
        // Needed because the default (0, 0) would otherwise beat a sprite on layer 0 with a
        // negative order.
        bool isFirst = true;
        foreach (var sprite in target.EntityRenderers)
            if (IsDrawn(sprite) && (Place(sprite), sprite.Order) is var it && (isFirst || it.CompareTo(front) > 0))
                (front, isFirst) = (it, false);
        return new(front.Layer, front.Order, height);
    }

    /// <summary>
    /// The position in SortingLayers.Names serves as the layer's rank, with -1 for a name not
    /// listed.
    /// </summary>
    static int Place(Drawable it) => Array.IndexOf(layers, it.SortingLayer);

    /// <summary>Whether the first is drawn over the second.</summary>
    public static bool IsInFrontOf(VisualSortKey occluder, VisualSortKey target) =>
        occluder.sortingLayerValue != target.sortingLayerValue ? occluder.sortingLayerValue > target.sortingLayerValue
        : occluder.sortingOrder != target.sortingOrder ? occluder.sortingOrder > target.sortingOrder
        : occluder.worldY < target.worldY;

    /// <summary>Whether another entity stands in front of this one. The player of this client always counts as free.</summary>
    public static bool IsCastTargetCovered(NameplateCastTarget? target)
    {
        if (Instance is not { } manager || target is not { IsCacheReady: true }) return false;
        var own = manager.occluderRects.Find(it => it.ownerCastTarget == target);
        // Also rejects an entry that has not been looked at yet, whose ownerEntity is null.
        if (own.ownerEntity is not { isMainPlayer: false } || own.rect.Width <= 0 || own.rect.Height <= 0) return false;
        foreach (var other in manager.occluderRects)
            if (other.ownerEntity != null && other.ownerEntity != own.ownerEntity && other.rect.Overlaps(own.rect)
                && IsInFrontOf(other.sortKey, own.sortKey))
                return true;
        return false;
    }
}
