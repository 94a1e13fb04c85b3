namespace Everglow.Entities;

/// <summary>What auras do to the looks of somebody: how see-through they make him, and the effect of each.</summary>
public sealed class AuraLooks(Entity it)
{
    Dictionary<string, float> opacityAuras = [];
    /// <summary>The effect of each aura, and the place of the figure that it belongs to.</summary>
    readonly Dictionary<string, (string Effect, string? Attach)> auraVFXs = [];

    /// <summary>Raised when auras make somebody more or less see-through.</summary>
    public static Signal<Entity> Faded { get; } = new();

    /// <summary>How opaque the auras leave him; 1 is whole.</summary>
    public float AuraAlpha { get; private set; } = 1;
    /// <summary>Effects that wait for the avatar.</summary>
    public List<string> pendingAuraVFXs { get; } = [];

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

    /// <summary>Takes the server's list in place of the own one.</summary>
    public void ApplyReplicatedAuraOpacity(Dictionary<string, float>? auras)
    {
        if (auras is not { Count: > 0 } && opacityAuras.Count == 0) return;
        opacityAuras = auras == null ? [] : new(auras);
        RefreshAuraOpacity();
    }

    void RefreshAuraOpacity()
    {
        AuraAlpha = MathF.Min(1, opacityAuras.Count > 0 ? opacityAuras.Values.Min() : 1);
        Faded.Raise(it);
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
    public string getPendingAuraVFX(int index)
    {
        string aura = pendingAuraVFXs[index];
        pendingAuraVFXs.RemoveAt(index);
        return aura;
    }
}
