namespace Everglow.PracticeServer;

enum StepStatus { Fail, Success, Pending, Header, Branch }

/// <summary>What clients show; the nodes are sent as they are in the file.</summary>
sealed record Attack(StepStatus StatusCode, bool Wait, JObject[] Nodes);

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

    static void NameTargets(Dictionary<string, JToken> words, IEnumerable<string> targets)
    {
        words["$targets"] = new JArray(targets);
        words["$targetlist"] = string.Join(',', targets);
    }

    static void Tell(JObject node, IReadOnlyCollection<(string Target, int Type, int Damage, int HP)> results)
    {
        node["Targets"] = new JArray(results.Select(r => r.Target));
        node["DamageTypes"] = new JArray(results.Select(r => r.Type));
        node["Damages"] = new JArray(results.Select(r => r.Damage));
        node["TargetHPs"] = new JArray(results.Select(r => r.HP));
    }

    /// <summary>Each node that tells damage has a hit of its own.</summary>
    /// <param name="hit">Applies the hit of the node at that place.</param>
    public static JObject Attack(Attack attack, string caster, int slot, Dictionary<string, JToken> words, WorldData data,
        Func<int, IReadOnlyCollection<(string Target, int Type, int Damage, int HP)>> hit)
    {
        var nodes = new JArray();
        NameTargets(words, []);
        bool told = false;
        foreach (var (at, node) in attack.Nodes.Index())
        {
            bool tells = (string?)node["Name"] is "Damage" or "InstantDamage";
            var results = tells || !told && (node["Targets"] ?? node["targets"])?.ToString() == "$targets" ? hit(at) : null;
            if (results != null)
            {
                NameTargets(words, results.Select(r => r.Target));
                told = true;
            }
            var sent = data.WithArchives((JObject)Fill(node, words));
            if (tells) Tell(sent, results!);
            nodes.Add(sent);
        }
        return new JObject
        {
            ["Cmd"] = "Attack", ["Caster"] = caster, ["Nodes"] = nodes, ["Slot"] = slot, ["Wait"] = attack.Wait,
            ["StatusCode"] = (int)attack.StatusCode, ["Error"] = "", ["Seq"] = 0
        };
    }
}
