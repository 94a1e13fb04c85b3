using System.Numerics;

namespace Everglow.Entities;

// Its footprint, and what hides it or makes it transparent.
public abstract partial class Entity
{
    readonly HiddenRenderers hidden = new();

    public Footprint Footprint { get; }
    public AuraLooks AuraLooks { get; }

    protected Entity() => (Footprint, AuraLooks) = (new(this), new(this));

    /// <summary>The mark at its feet, which shows its position and width.</summary>
    public Transform? FootprintRing => Footprint.Ring;
    /// <summary>The position of its feet, relative to the parent of all entities.</summary>
    public Vector3 GetFootprintLocalPosition() => Footprint.LocalPosition;
    /// <summary>The left or the right end of its footprint.</summary>
    public Vector3 GetFootprintEdgeLocalPosition(bool leftEdge) =>
        Footprint.LocalPosition + new Vector3(Footprint.Width / (leftEdge ? -2 : 2), 0, 0);
    public float GetFootprintWidth() => Footprint.Width;
    public float GetFootprintHeight() => Footprint.Height;

    /// <summary>Scales a length by the size at which this entity is drawn, across or upwards.</summary>
    public float ScaleToEntity(float value, bool isX) =>
        eGO.IsAlive() ? value / ScaleFactor * (isX ? MathF.Abs(eGO.Transform.WorldScale.X) : eGO.Transform.WorldScale.Y) : value;

    public void setActive(bool on)
    {
        if (!on) LeavingScene();
        if (eGO.IsAlive()) eGO.IsActive = on;
        setNameTagActive(on);
    }

    public void hideRenderers()
    {
        if (!eGO.IsAlive() || hidden.Any) return;
        LeavingScene();
        hidden.Hide(eGO);
        setNameTagActive(false);
    }

    public void showRenderers()
    {
        hidden.Show();
        setNameTagActive(true);
    }

    /// <summary>The opacity that its auras leave; 1 is opaque.</summary>
    public float AuraAlpha => AuraLooks.AuraAlpha;
    public void SetAuraOpacity(string aura, float opacity) => AuraLooks.SetAuraOpacity(aura, opacity);
    public void RemoveAuraOpacity(string aura) => AuraLooks.RemoveAuraOpacity(aura);
    public void ClearAuraOpacity() => AuraLooks.ClearAuraOpacity();
    public void ApplyReplicatedAuraOpacity(Dictionary<string, float>? auras) => AuraLooks.ApplyReplicatedAuraOpacity(auras);
    public void AddAuraVFX(string aura, string vfx, string? attach) => AuraLooks.AddAuraVFX(aura, vfx, attach);
    public string? GetAuraVFXAttach(string aura) => AuraLooks.GetAuraVFXAttach(aura);
    public string? GetAuraVFX(string aura, bool delete) => AuraLooks.GetAuraVFX(aura, delete);

    /// <summary>Its auras, and whether each one is hidden from the player's texts.</summary>
    public Dictionary<string, bool> auras { get; } = [];
    public bool HasAura(string aura) => auras.ContainsKey(aura);
    readonly Dictionary<string, long> auraEnds = [];
    long allAurasEnded;
    /// <summary>Whether an aura that was told then has ended since.</summary>
    internal bool HasEnded(string aura, long told) => told < Math.Max(allAurasEnded, auraEnds.GetValueOrDefault(aura));
    internal void EndAura(string aura) => auraEnds[aura] = News.Next();
    AuraIconList? auraIcons;
    public AuraIconList AuraIcons => auraIcons ??= new(this);

    /// <summary>The auras end with death and with a change of class.</summary>
    public void ClearAuras()
    {
        allAurasEnded = News.Next();
        auraEnds.Clear();
        auras.Clear();
        auraIcons?.Clear();
        fighter.EndAuras();
    }
}
