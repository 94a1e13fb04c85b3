using System.Numerics;
using Everglow.Engine.Graphics;

namespace Everglow.Entities;

// Its footprint, what hides it and what makes it see-through.
public abstract partial class Entity
{
    readonly HiddenRenderers hidden = new();

    public Footprint Footprint { get; }
    public AuraLooks AuraLooks { get; }

    protected Entity() => (Footprint, AuraLooks) = (new(this), new(this));

    /// <summary>The mark at its feet, which says where it stands and how wide it is.</summary>
    public Transform? FootprintRing => Footprint.Ring;
    /// <summary>Where its feet stand, as seen from what holds everybody.</summary>
    public Vector3 GetFootprintLocalPosition() => Footprint.LocalPosition;
    /// <summary>The left or the right end of the ground that it covers.</summary>
    public Vector3 GetFootprintEdgeLocalPosition(bool leftEdge) =>
        Footprint.LocalPosition + new Vector3(Footprint.Width / (leftEdge ? -2 : 2), 0, 0);
    public float GetFootprintWidth() => Footprint.Width;
    public float GetFootprintHeight() => Footprint.Height;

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
        if (!eGO.IsAlive() || hidden.Any) return;
        RaiseLeaving();
        hidden.Hide(eGO);
        setNameTagActive(false);
    }

    public void showRenderers()
    {
        hidden.Show();
        setNameTagActive(true);
    }

    /// <summary>How opaque its auras leave it; 1 is whole.</summary>
    public float AuraAlpha => AuraLooks.AuraAlpha;
    public void SetAuraOpacity(string aura, float opacity) => AuraLooks.SetAuraOpacity(aura, opacity);
    public void RemoveAuraOpacity(string aura) => AuraLooks.RemoveAuraOpacity(aura);
    public void ClearAuraOpacity() => AuraLooks.ClearAuraOpacity();
    public void ApplyReplicatedAuraOpacity(Dictionary<string, float>? auras) => AuraLooks.ApplyReplicatedAuraOpacity(auras);
    public void AddAuraVFX(string aura, string vfx, string? attach) => AuraLooks.AddAuraVFX(aura, vfx, attach);
    public string? GetAuraVFXAttach(string aura) => AuraLooks.GetAuraVFXAttach(aura);
    public string? GetAuraVFX(string aura, bool delete) => AuraLooks.GetAuraVFX(aura, delete);
    public List<string> pendingAuraVFXs => AuraLooks.pendingAuraVFXs;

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
        AurasCleared.Raise(this);
    }
}
