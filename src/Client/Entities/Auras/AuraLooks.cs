namespace Everglow.Entities;

/// <summary>How auras change the look of an entity: its opacity, and the effect of each aura.</summary>
public sealed class AuraLooks(Entity it)
{
    Dictionary<string, float> opacityAuras = [];
    /// <summary>The effect of each aura, and where on the figure it is attached.</summary>
    readonly Dictionary<string, (string Effect, string? Attach)> auraVFXs = [];

    /// <summary>The opacity that the auras leave; 1 is opaque.</summary>
    public float AuraAlpha { get; private set; } = 1;

    public void SetAuraOpacity(string aura, float opacity)
    {
        opacityAuras[aura] = opacity;
        RefreshAuraOpacity();
    }

    public void RemoveAuraOpacity(string aura)
    {
        if (opacityAuras.Remove(aura)) RefreshAuraOpacity();
    }

    public void ClearAuraOpacity() => ApplyReplicatedAuraOpacity(null);

    /// <summary>Replaces the aura opacities by the server's list.</summary>
    public void ApplyReplicatedAuraOpacity(Dictionary<string, float>? auras)
    {
        if (auras is not { Count: > 0 } && opacityAuras.Count == 0) return;
        opacityAuras = auras == null ? [] : new(auras);
        RefreshAuraOpacity();
    }

    void RefreshAuraOpacity()
    {
        AuraAlpha = MathF.Min(1, opacityAuras.Count > 0 ? opacityAuras.Values.Min() : 1);
        it.figure.Fade();
    }

    public void AddAuraVFX(string aura, string vfx, string? attach) => auraVFXs[aura] = (vfx, string.IsNullOrEmpty(attach) ? null : attach);
    public string? GetAuraVFXAttach(string aura) => auraVFXs.GetValueOrDefault(aura).Attach;

    public string? GetAuraVFX(string aura, bool delete)
    {
        string? vfx = auraVFXs.GetValueOrDefault(aura).Effect;
        if (delete) auraVFXs.Remove(aura);
        return vfx;
    }
}
