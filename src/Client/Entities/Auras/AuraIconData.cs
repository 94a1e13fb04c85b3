using Newtonsoft.Json;

namespace Everglow.Entities;

/// <summary>One aura on an entity.</summary>
public sealed class AuraIconData
{
    public string nam = "";
    public string casterTS = "";
    /// <summary>Who applied it, as a target string.</summary>
    public string by = "";
    public string icon = "";
    public int stacks = 1;
    /// <summary>Below 1 it lasts until it is removed.</summary>
    public int totalMs;
    public int remMs;
    /// <summary>When it ends, on the unscaled clock.</summary>
    public float endAt;

    [JsonIgnore] public bool Permanent => totalMs < 1;
}
