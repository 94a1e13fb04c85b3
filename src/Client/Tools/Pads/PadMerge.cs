using Everglow.Editing;
using Everglow.Staff;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Tools;

/// <summary>Which value counts where staff have changed one, and a colleague has saved another.</summary>
public enum PadChoice { Undecided, Mine, Theirs }

/// <summary>Brings the changes of staff together with what colleagues have saved since these began.</summary>
public sealed class PadMerge(PadChoice choice = PadChoice.Undecided)
{
    const string Beings = nameof(PadData.NPCData);

    /// <summary>What the editor calls the values; others keep the names of their members.</summary>
    static readonly Dictionary<string, string> names = new()
    {
        [nameof(PadData.Frame)] = "cell", [nameof(PadData.Direction)] = "facing", [nameof(PadData.RequirementData)] = "requirements",
        [nameof(NPCEditData.Name)] = "name", [nameof(NPCEditData.Level)] = "level", [nameof(NPCEditData.apopID)] = "dialog ID",
        [nameof(NPCEditData.scaleMin)] = "smallest size", [nameof(NPCEditData.scaleMax)] = "largest size",
        [nameof(NPCEditData.Agro)] = "aggressive", [nameof(NPCEditData.SpawnCount)] = "count", [nameof(NPCEditData.SpawnChance)] = "chance",
        [nameof(NPCEditData.Behavior)] = "behaviour", [nameof(NPCEditData.Staff)] = "staff servers only",
    };

    /// <summary>The values that both have changed: the pad, and a line that shows both.</summary>
    public List<(int Pad, string Line)> Contested { get; } = [];

    /// <param name="server">The pads as the server has them now.</param>
    /// <param name="unsaved">Those that staff have changed or added.</param>
    /// <returns>All pads of the map, with the changes. A contested one stays as it is while nobody has decided.</returns>
    public List<PadListItem> Merge(IReadOnlyCollection<PadData> server, IReadOnlyCollection<PadListItem> unsaved)
    {
        // The server may have taken a new one although its answer never came.
        unsaved = [.. unsaved.Select(one => one.IsNew && server.FirstOrDefault(one.IsStoredAs) is { } its ? one.WithNumber(its.ID) : one)];
        var changed = unsaved.Where(static one => !one.IsNew).ToDictionary(static one => one.Pad.ID);
        var merged = new List<PadListItem>();
        foreach (var theirs in server.Order())
            merged.Add(changed.Remove(theirs.ID, out var mine) ? Merge(mine, theirs) : new(theirs));
        foreach (var removed in changed.Values)
            if (Return(removed) is { } kept) merged.Add(kept);
        merged.AddRange(unsaved.Where(static one => one.IsNew));
        return merged;
    }

    PadListItem Merge(PadListItem mine, PadData theirs)
    {
        string there = JsonConvert.SerializeObject(theirs);
        var (was, now, _) = mine.Written();
        if (there == was) return mine;
        int before = Contested.Count;
        var merged = (JObject)Merge(theirs.ID, $"Pad {theirs.ID}", "",
            new(ByNumber(was!), ByNumber(now), ByNumber(there), mine.Sent == null ? null : ByNumber(mine.Sent)))!;
        if (choice == PadChoice.Undecided && Contested.Count > before) return mine;
        merged[Beings] = new JArray(merged[Beings]!.Children<JProperty>().Select(static being => being.Value));
        return new(Wire.Read<PadData>(merged.ToString(Formatting.None))!, there);
    }

    /// <summary>What becomes of a changed pad that a colleague has removed: staff can add it again.</summary>
    PadListItem? Return(PadListItem removed)
    {
        Contested.Add((removed.Pad.ID, VersionQuestion.Both($"Pad {removed.Pad.ID}", "changed", "removed")));
        if (choice != PadChoice.Mine) return choice == PadChoice.Theirs ? null : removed;
        var again = Wire.Read<PadData>(removed.Written().Now)!;
        again.ID = 0;
        return new(again);
    }

    /// <summary>A pad whose monsters are members with their numbers as names, because their order says nothing.</summary>
    static JObject ByNumber(string pad)
    {
        using var reader = new JsonTextReader(new StringReader(pad)) { DateParseHandling = DateParseHandling.None };
        var json = JObject.Load(reader);
        var beings = new JObject();
        foreach (var being in json[Beings]!.Children<JObject>().ToList())
        {
            string number = $"{being[nameof(NPCEditData.ID)]}";
            while (beings.ContainsKey(number)) number += "+";
            beings[number] = being;
        }
        json[Beings] = beings;
        return json;
    }

    /// <param name="Was">What both began with.</param>
    /// <param name="Sent">What staff have sent before, and may find on the server.</param>
    readonly record struct Versions(JToken? Was, JToken? Mine, JToken? Theirs, JToken? Sent)
    {
        public Versions this[string member] => new(Was![member], Mine![member], Theirs![member], (Sent as JObject)?[member]);
    }

    /// <param name="name">Says whose value it is.</param>
    JToken? Merge(int pad, string name, string key, Versions all)
    {
        var (was, mine, theirs, sent) = all;
        if (JToken.DeepEquals(mine, was) || JToken.DeepEquals(mine, theirs)) return theirs;
        if (JToken.DeepEquals(theirs, was) || sent != null && JToken.DeepEquals(theirs, sent)) return mine;
        if (was is not JObject before || mine is not JObject my || theirs is not JObject their)
        {
            Contested.Add((pad, VersionQuestion.Both(name, Describe(key, mine), Describe(key, theirs))));
            return choice == PadChoice.Theirs ? theirs : mine;
        }
        var merged = new JObject();
        foreach (string member in their.Properties().Concat(my.Properties()).Select(static one => one.Name).Distinct().ToList())
            if (Merge(pad, name + NameOf(member, before[member]), member, all[member]) is { } value) merged[member] = value;
        return merged;
    }

    static string NameOf(string key, JToken? value) => key == Beings ? ""
        : value is JObject being ? $", {Util.PlainTitle((string?)being[nameof(NPCEditData.Name)])}({being[nameof(NPCEditData.ID)]})"
        : ", " + names.GetValueOrDefault(key, key);

    static string Describe(string key, JToken? value) => value switch
    {
        null => "removed",
        JObject => "changed",
        _ when key == nameof(PadData.Direction) => (int)value == 0 ? "left" : "right",
        _ when key == nameof(PadData.RequirementData) => Util.PlainTitle(ReqOption.Describe((string?)value)),
        _ when key == nameof(NPCEditData.Behavior) => NPCEdit.LabelOf((int)value),
        _ when key == nameof(NPCEditData.Agro) => (int)value == 0 ? "no" : "yes",
        { Type: JTokenType.Boolean } => (bool)value ? "yes" : "no",
        _ => $"{value}" is { Length: > 0 } text ? Util.PlainTitle(text) : "none",
    };
}
