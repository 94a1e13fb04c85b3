using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Figures;
using Everglow.World;

namespace Everglow.Entities;

// Its footprint, what hides it and what makes it see-through.
public abstract partial class Entity
{
    List<Renderer>? hiddenRenderers, hiddenAvatarRenderers;
    Dictionary<string, float>? opacityAuras;
    Transform? ring;

    /// <summary>How opaque its auras leave it; 1 is whole.</summary>
    public float AuraAlpha { get; private set; } = 1;
    /// <summary>The effect of each aura, and the place of the figure that it belongs to.</summary>
    readonly Dictionary<string, (string Effect, string? Attach)> auraVFXs = [];
    /// <summary>Effects that wait for the avatar.</summary>
    public List<string> pendingAuraVFXs { get; } = [];

    /// <summary>The mark at its feet, which says where it stands and how wide it is.</summary>
    public Transform? FootprintRing => ring.OrNull() ?? (ring = eGO.OrNull()?.FindDeep("FootprintRing")?.Transform);

    /// <summary>Where its feet stand, as seen from what holds everybody.</summary>
    public Vector3 GetFootprintLocalPosition()
    {
        if ((FootprintRing ?? eGO.OrNull()?.Transform) is not { } mark) return default;
        var at = mark.WorldPosition;
        return new(Game.getEntityContainer().Transform.ToLocal(new(at.X, at.Y)), 0);
    }

    /// <summary>The left or the right end of the ground that it covers.</summary>
    public Vector3 GetFootprintEdgeLocalPosition(bool leftEdge) => GetFootprintLocalPosition() + new Vector3(GetFootprintWidth() / (leftEdge ? -2 : 2), 0, 0);

    public float GetFootprintWidth() => FootprintSize(0);
    public float GetFootprintHeight() => FootprintSize(1);

    float FootprintSize(int side)
    {
        if (FootprintRing is not { } mark || mark.Object.Get<SpriteRenderer>()?.Sprite is not { } sprite) return 0;
        float world = MathF.Abs(mark.WorldScale[side]) * sprite.Size[side] * MathF.Abs(eGO!.Transform.Scale[side]);
        float own = MathF.Abs(eGO.Transform.WorldScale.X);
        return own == 0 ? 0 : world / ScaleFactor / own;
    }

    /// <summary>A length as large as this entity is drawn, across or upwards.</summary>
    public float ScaleToEntity(float value, bool isX) =>
        eGO.IsAlive() ? value / ScaleFactor * (isX ? MathF.Abs(eGO.Transform.WorldScale.X) : eGO.Transform.WorldScale.Y) : value;

    public void setActive(bool on)
    {
        if (!on) RaiseLeaving();
        if (eGO.IsAlive()) eGO.IsActive = on;
        setNameTagActive(on);
    }

    public void hideRenderers()
    {
        if (!eGO.IsAlive() || hiddenRenderers != null) return;
        RaiseLeaving();
        Hide(eGO, hiddenRenderers = []);
        setNameTagActive(false);
    }

    public void showRenderers()
    {
        Show(hiddenRenderers);
        hiddenRenderers = null;
        setNameTagActive(true);
    }

    public void hideAvtRenderers()
    {
        if (avtGO.IsAlive()) Hide(avtGO, hiddenAvatarRenderers ??= []);
    }

    public void showAvtRenderers()
    {
        Show(hiddenAvatarRenderers);
        hiddenAvatarRenderers = null;
    }

    static void Hide(SceneObject root, List<Renderer> into)
    {
        var all = new List<Renderer>();
        root.GetAllBelow(all, true);
        foreach (var renderer in all)
        {
            if (!renderer.Enabled) continue;
            renderer.Enabled = false;
            into.Add(renderer);
        }
    }

    static void Show(List<Renderer>? hidden)
    {
        foreach (var renderer in hidden ?? [])
            if (renderer.IsAlive()) renderer.Enabled = true;
    }

    public void SetAuraOpacity(string aura, float opacity)
    {
        (opacityAuras ??= [])[aura] = opacity;
        RefreshAuraOpacity();
    }

    public void RemoveAuraOpacity(string aura)
    {
        if (opacityAuras?.Remove(aura) == true) RefreshAuraOpacity();
    }

    public void ClearAuraOpacity()
    {
        if (opacityAuras is not { Count: > 0 }) return;
        opacityAuras.Clear();
        RefreshAuraOpacity();
    }

    /// <summary>Takes the server's list in place of the own one.</summary>
    public void ApplyReplicatedAuraOpacity(Dictionary<string, float>? auras)
    {
        if (auras is not { Count: > 0 } && opacityAuras is not { Count: > 0 }) return;
        opacityAuras = auras == null ? [] : new(auras);
        RefreshAuraOpacity();
    }

    void RefreshAuraOpacity()
    {
        AuraAlpha = MathF.Min(1, opacityAuras is { Count: > 0 } ? opacityAuras.Values.Min() : 1);
        EnsureOpacityFader();
    }

    public void EnsureOpacityFader()
    {
        if (!eGO.IsAlive()) return;
        var fader = eGO.Get<AuraOpacityFader>();
        if (fader == null)
        {
            if (AuraAlpha >= 1) return;
            fader = eGO.Add<AuraOpacityFader>();
            fader.entity = this;
        }
        fader.Enabled = true;
    }

    public void MarkOpacityDirty()
    {
        if (AuraAlpha < 1) eGO.OrNull()?.Get<AuraOpacityFader>()?.MarkDirty();
    }

    /// <summary>The auras that it has, and whether nobody reads of them.</summary>
    public Dictionary<string, bool> auras { get; } = [];
    public bool HasAura(string aura) => auras.ContainsKey(aura);
    AuraIconList? auraIcons;
    public AuraIconList AuraIcons => auraIcons ??= new(this);

    /// <summary>Whoever has fallen, or changes class, has no auras.</summary>
    public void ClearAuras()
    {
        auras.Clear();
        auraIcons?.Clear();
    }

    public void AddAuraVFX(string aura, string vfx, string? attach) => auraVFXs[aura] = (vfx, string.IsNullOrEmpty(attach) ? null : attach);
    public string? GetAuraVFXAttach(string aura) => auraVFXs.GetValueOrDefault(aura).Attach;

    public string? GetAuraVFX(string aura, bool delete)
    {
        string? vfx = auraVFXs.GetValueOrDefault(aura).Effect;
        if (delete) auraVFXs.Remove(aura);
        return vfx;
    }

    public void PendAuraVFX(string aura)
    {
        if (!pendingAuraVFXs.Contains(aura)) pendingAuraVFXs.Add(aura);
    }

    /// <summary>Takes a waiting effect off the list.</summary>
    public string? getPendingAuraVFX(int index)
    {
        string? aura = pendingAuraVFXs[index];
        pendingAuraVFXs.RemoveAt(index);
        return aura;
    }
}
