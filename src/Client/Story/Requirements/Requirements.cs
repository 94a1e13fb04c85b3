using System.Collections;
using Everglow.Entities;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

/// <summary>Several requirements, all or one of which must be met.</summary>
public sealed class Requirements(bool and = true) : IEnumerable<Requirement>
{
    readonly List<Requirement> requirementList = [];

    public int Count => requirementList.Count;

    public void Add(Requirement? r)
    {
        if (r != null && !requirementList.Contains(r)) requirementList.Add(r);
    }

    public void Remove(Requirement? r) => requirementList.Remove(r!);
    public IEnumerator<Requirement> GetEnumerator() => requirementList.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Tests in order, and no further than needed.</summary>
    public bool hasRequirements(Player? p) =>
        and ? requirementList.TrueForAll(one => one.hasRequirement(p)) : requirementList.Exists(one => one.hasRequirement(p));

    /// <summary>The same for this client's player; nothing required is always met.</summary>
    public bool hasRequirements() => Count == 0 || hasRequirements(Entity.mainPlayer);

    /// <summary>The first that is not met.</summary>
    public Requirement? FirstUnmet(Player? p) => requirementList.Find(one => !one.hasRequirement(p));

    /// <summary>The share of met requirements, 0 to 100.</summary>
    public int getRequirementPercentage(Player? p)
    {
        int met = requirementList.Count(one => one.hasRequirement(p));
        return Count == 0 ? 100 : (int)MathF.Round((float)met / Count * 100);
    }

    public JArray? GetSerializeableRequirements() =>
        Count == 0 ? null : new(requirementList.OfType<RequirementBase>().Select(static one => one.Serialize()));

    /// <summary>Makes them from plain records. An unknown type is left out; one that cannot be read counts as not met.</summary>
    public static Requirements CreateRequirements(IEnumerable<RequirementData>? records, bool and = true) =>
        Create(records, RequirementBase.CreateRequirement, and);

    /// <summary>Makes them from a JSON array, by the same rules.</summary>
    public static Requirements CreateRequirements(JArray? records, bool and = true) =>
        Create(records, static record => record is JObject json ? RequirementBase.CreateRequirement(json) : new Unreadable(), and);

    /// <summary>Makes them from the text of a JSON array; nobody meets a text that cannot be read.</summary>
    public static Requirements CreateRequirements(string? json)
    {
        try { return CreateRequirements(string.IsNullOrEmpty(json) ? null : JArray.Parse(json)); }
        catch (JsonException error)
        {
            Log.Error($"requirements cannot be read, so that nobody meets them: {error.Message}");
            return [new Unreadable()];
        }
    }

    static Requirements Create<T>(IEnumerable<T>? records, Func<T, Requirement?> make, bool and)
    {
        var made = new Requirements(and);
        foreach (var record in records ?? [])
        {
            try { made.Add(make(record)); }
            catch (Exception error) when (error is FormatException or InvalidCastException or ArgumentException or OverflowException)
            {
                Log.Error($"a requirement makes no sense, so that nobody meets it: {error.Message}");
                made.Add(new Unreadable());
            }
        }
        return made;
    }

    sealed class Unreadable : Requirement
    {
        public bool hasRequirement(Player? p) => false;
        public string failMessage() => "";
    }
}
