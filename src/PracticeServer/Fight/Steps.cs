namespace Everglow.PracticeServer;

/// <summary>Builds the messages that show an attack, and replaces the placeholders in them.</summary>
static class Steps
{
    public static JToken Fill(JToken token, Dictionary<string, JToken> words) => token switch
    {
        JObject o => new JObject(o.Properties().Select(p => new JProperty(p.Name, Fill(p.Value, words)))),
        JArray a => new JArray(a.Select(i => Fill(i, words))),
        JValue { Value: string text } when text.StartsWith('$') && words.TryGetValue(text, out var value) => value.DeepClone(),
        _ => token.DeepClone()
    };

    /// <summary>Sets the placeholders for the results of one damage node.</summary>
    static void Results(Dictionary<string, JToken> words, IReadOnlyCollection<(string Target, int Type, int Damage, int HP)> results)
    {
        words["$targets"] = new JArray(results.Select(r => r.Target));
        words["$targetlist"] = string.Join(',', results.Select(r => r.Target));
        words["$types"] = new JArray(results.Select(r => r.Type));
        words["$damages"] = words["$heal"] = new JArray(results.Select(r => r.Damage));
        words["$hps"] = new JArray(results.Select(r => r.HP));
    }

    /// <summary>Each node with targets gets its own results.</summary>
    public static JObject Attack(Attack attack, string caster, int slot, Dictionary<string, JToken> words, WorldData data,
        Func<IReadOnlyCollection<(string, int, int, int)>> hit)
    {
        var nodes = new JArray();
        Results(words, []);
        var told = false;
        foreach (var node in attack.Nodes)
        {
            if (node["DamageTypes"] is not null || !told && node["Targets"]?.ToString() == "$targets")
            {
                Results(words, hit());
                told = true;
            }
            nodes.Add(data.WithArchives((JObject)Fill(node, words)));
        }
        return new JObject
        {
            ["Cmd"] = "Attack", ["Caster"] = caster, ["Nodes"] = nodes, ["Slot"] = slot, ["Wait"] = attack.Wait,
            ["StatusCode"] = (int)attack.StatusCode, ["Error"] = "", ["Seq"] = 0
        };
    }
}
