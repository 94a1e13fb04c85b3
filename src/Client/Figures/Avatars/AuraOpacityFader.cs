using System.Runtime.InteropServices;
using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Applies the opacity of auras to an entity, on top of what else changes its sprites.</summary>
public sealed class AuraOpacityFader : Component
{
    const float RescanBackstop = 0.25f;

    readonly List<SpriteRenderer> scan = [], found = [];
    readonly Dictionary<SpriteRenderer, (float Base, float Written)> state = [];
    bool dirty = true;
    float nextScan;

    [CodeOnly] public Entity? entity;

    /// <summary>Begins to fade an entity, if one of its auras wants it.</summary>
    public static void Ensure(Entity it)
    {
        if (it.eGO.OrNull() is not { } own) return;
        var fader = own.Get<AuraOpacityFader>();
        if (fader == null)
        {
            if (it.AuraAlpha >= 1) return;
            fader = own.Add<AuraOpacityFader>();
            fader.entity = it;
        }
        fader.Enabled = true;
    }

    /// <summary>The entity's avatar has changed.</summary>
    public static void MarkDirty(Entity it)
    {
        if (it.AuraAlpha < 1 && it.eGO.OrNull()?.Get<AuraOpacityFader>() is { } fader) fader.dirty = true;
    }

    protected override void OnEnabled() => dirty = true;
    protected override void OnLateUpdate() => Apply();

    void Rescan()
    {
        (dirty, nextScan) = (false, Clock.Unscaled + RescanBackstop);
        scan.Clear();
        Object.GetAllBelow(scan, true);
        var effects = Object.FindDeep("VFX")?.Transform;
        found.Clear();
        foreach (var sprite in scan)
            if (effects == null || !sprite.Transform.IsBelow(effects)) found.Add(sprite);
        if (found.Count >= state.Count) return;
        foreach (var gone in state.Keys.Where(sprite => !sprite.IsAlive()).ToList()) state.Remove(gone);
    }

    public void Apply()
    {
        float opacity = entity?.AuraAlpha ?? 1;
        if (dirty || Clock.Unscaled >= nextScan) Rescan();
        foreach (var sprite in found)
        {
            if (!sprite.IsAlive()) continue;
            float now = sprite.Color.A;
            ref var known = ref CollectionsMarshal.GetValueRefOrAddDefault(state, sprite, out bool isKnown);
            float own = isKnown && Num.Near(known.Written, now) ? known.Base : now, wanted = opacity * own;
            if (!Num.Near(wanted, now)) sprite.Color = sprite.Color.WithAlpha(wanted);
            known = (own, wanted);
        }
        if (opacity < 1) return;
        state.Clear();
        Enabled = false;
    }
}
