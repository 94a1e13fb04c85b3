namespace Everglow.PracticeServer;

/// <summary>What clients get of the nodes of a skill.</summary>
static class SkillNodes
{
    // Words that begin with a capital letter are fields of the node, $Who is its target; the others are known when it happens.
    static readonly JObject asked = JObject.Parse("""
        {
          "Cast": {"slot": "$slot", "Time": "$Time", "MoveBreak": "$MoveBreak"},
          "Range": {
            "slot": "$slot", "mode": "validate", "type": "$Target", "target": "$target", "hrange": "$HRange", "vrange": "$VRange",
            "charge": "$Charge", "holdAtRange": "$HoldAtRange"
          },
          "RangeMulti": {"slot": "$slot", "max": "$Max", "hrange": "$HRange", "vrange": "$VRange", "target": "$Target"},
          "ConditionalRange": {"slot": "$slot", "type": "$Target", "hrange": "$HRange", "vrange": "$VRange"},
          "Hitbox": {"slot": "$slot", "X": "$X", "Y": "$Y", "Width": "$Width", "Height": "$Height"},
          "AnimationHitbox": {
            "slot": "$slot", "X": "$X", "Y": "$Y", "Width": "$Width", "Height": "$Height", "Animation": "$Animation", "Speed": "$Speed",
            "Time": "$Time"
          },
          "Dash": {"slot": "$slot", "OffsetX": "$OffsetX", "Duration": "$Duration", "Animation": "None"},
          "DashToTarget": {
            "slot": "$slot", "Target": "$target", "Duration": "$Duration", "Face": "$Face", "OffsetX": "$OffsetX", "forceMovement": true
          }
        }
        """);

    // For questions the whole result, for all others what comes to their own fields.
    static readonly JObject added = JObject.Parse("""
        {
          "Range": {"Target": "$target", "HRange": "$HRange", "VRange": "$VRange"},
          "RangeMulti": {"Targets": "$targets"},
          "AnimationHitbox": {"Animation": "$Animation", "Speed": "$Speed", "Time": "$posetime"},
          "Dash": {"OffsetX": "$OffsetX", "Duration": "$Duration"},
          "DashToTarget": {"Target": "$target", "Duration": "$Duration", "Face": "$Face", "OffsetX": "$OffsetX"},
          "Particle": {"Targets": "$Who"}, "Aura": {"Targets": "$Who"}, "AuraVFX": {"Targets": "$Who"},
          "AuraOpacity": {"Targets": "$Who"},
          "SpellAnimation": {"targets": "$targets"}, "MoveTargets": {"Targets": "$struck"}, "Resource": {"Amount": "$rp"},
          "SpawnPickup": {"PickupId": "$id", "X": "$x", "Y": "$y"}, "TurnBack": {"Name": "MonTransform", "detransform": true},
          "PlayerHitStream": {"Slot": "$slot"}, "Cooldown": {"Slot": "$Slot"}, "MaxSkillHold": {"Slot": "$slot"},
          "Charges": {"Slot": "$slot", "Charges": "$charges", "NextIn": "$nextin"}, "SetSkillIndex": {"Slot": "$Slot"},
          "IndexReset": {"Slot": "$slot", "Shared": false, "Stay": false, "TS": "$now"}, "UpdateIcon": {"Slot": "$Slot"},
          "SwapSkill": {"Slot": "$Slot"}, "DisableSkill": {"Slot": "$Slot"}, "SkillGlow": {"Slot": "$Slot"}
        }
        """);

    static readonly HashSet<string> forServer =
    [
        "Target", "Power", "Lasts", "Delay", "AuraIcon", "HealPerSecond", "HurtPerSecond", "Pace", "Force", "Harm", "Stuns", "Forget",
        "Heal", "Aura", "Index"
    ];

    // In these, 0 is what the forge shows before anybody has set them.
    static readonly HashSet<string> neverZero = ["Speed", "Scale", "Lifetime", "ProjSpeed"];

    public static Question? Question(JObject node)
    {
        string name = (string)node["Name"]!;
        if (asked[name] is not JObject form) return null;
        var response = Fill(form, node);
        response.AddFirst(new JProperty("Name", name));
        int returns = Known.AnsweredLater.Contains(name) ? 1 : name == "Range" ? 0 : 2;
        return new Question(response, returns, name == "Cast", (string?)node["Mode"]);
    }

    /// <summary>The pose of a question, as it begins.</summary>
    public static JObject Begin(Question question) =>
        new(question.Response.Properties().Where(field => field.Name is "Name" or "Animation" or "Speed"));

    /// <summary>The chains that a node chooses from, if it does.</summary>
    public static IEnumerable<JToken?>? Ways(JObject node) => (string)node["Name"]! switch
    {
        "Conditional" or "ConditionalRange" => [node["True"], node["False"]],
        "Random" => node["Ways"] ?? new JArray(),
        _ => null
    };

    public static bool Hits(JObject node) => (string)node["Name"]! is "Damage" or "InstantDamage";

    public static JObject Show(JObject node)
    {
        string name = (string)node["Name"]!;
        var shown = new JObject(new JProperty("Name", name));
        if (!asked.ContainsKey(name))
            shown.Add(node.Properties().Where(f => f.Value is JValue && f.Name != "Name" && !forServer.Contains(f.Name) && IsSet(f)));
        if (name == "GlobalCooldown")
            shown["CD"] = new JArray(((string?)node["CD"] ?? "").Split(',').Select(wait => int.TryParse(wait, out int ms) ? ms : -1));
        if (added[name] is JObject more) shown.Merge(Fill(more, node));
        return shown;
    }

    static bool IsSet(JProperty field) =>
        field.Value is not JValue { Value: "" } && (!neverZero.Contains(field.Name) || (float)field.Value != 0);

    static JObject Fill(JObject form, JObject node)
    {
        var words = node.Properties().Where(IsSet).ToDictionary(field => "$" + field.Name, field => field.Value);
        if ((int?)node["Slot"] is not >= 0) words["$Slot"] = "$slot";
        words["$Who"] = (string?)node["Target"] is null or "Self" ? new JArray("$caster") : "$targets";
        var filled = (JObject)Steps.Fill(form, words);
        foreach (var field in filled.Properties().Where(IsWord).ToList()) field.Remove();
        return filled;

        // A field that the node lacks.
        static bool IsWord(JProperty field) => field.Value is JValue { Value: string and ['$', >= 'A' and <= 'Z', ..] };
    }
}
