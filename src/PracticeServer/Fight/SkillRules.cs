namespace Everglow.PracticeServer;

abstract record SkillStep;

/// <summary>A question to the player's client.</summary>
sealed record Ask(Question Question) : SkillStep;

/// <summary>An attack that all clients show.</summary>
sealed record Deed(StepStatus Status, bool Wait, int AfterMs, JObject[] Nodes) : SkillStep
{
    public Attack Attack(IEnumerable<JObject> nodes) => new(Status, Wait, [.. nodes.Select(SkillNodes.Show)]);
}

/// <summary>The node decides which way the skill goes on.</summary>
sealed record Fork(JObject Node, SkillStep[][] Ways) : SkillStep;

/// <param name="Mode">What becomes of the targets that were found before.</param>
sealed record Question(JObject Response, int ReturnType, bool HoldMove, string? Mode)
{
    public string Name => (string)Response["Name"]!;
}

/// <summary>What happens after one header.</summary>
sealed record SkillPhase(JObject Header, SkillStep[] Steps)
{
    public IEnumerable<SkillStep> All => Walk(Steps);

    /// <summary>The nodes of all attacks.</summary>
    public IEnumerable<JObject> Nodes => All.OfType<Deed>().SelectMany(deed => deed.Nodes);

    static IEnumerable<SkillStep> Walk(IEnumerable<SkillStep> steps) =>
        steps.SelectMany(step => step is Fork fork ? [fork, .. fork.Ways.SelectMany(Walk)] : new[] { step });
}

/// <summary>A skill as the server plays it.</summary>
sealed class SkillRules
{
    readonly Dictionary<int, SkillPhase> presses = [];
    readonly Dictionary<Improvement, SkillRules> improved = [];

    public SkillRules(SkillText text)
    {
        Text = text;
        Release = Phase("KeyReleased", StepStatus.Success);
        Tick = Phase("WhileItLasts", StepStatus.Branch);
        End = Phase("WhenItEnds", StepStatus.Success);
        foreach (var header in text.graph.Where(h => (string?)h["Name"] == "Index"))
            presses.TryAdd(Math.Max(0, (int?)header["Value"] ?? 0), Phase(header, StepStatus.Success, Release != null));

        var nodes = All.SelectMany(phase => phase.Nodes).ToLookup(node => (string)node["Name"]!);
        var range = All.SelectMany(phase => phase.All).OfType<Ask>().FirstOrDefault(a => a.Question.Name == "Range")?.Question.Response;
        var (cooldown, charges) = (nodes["Cooldown"].FirstOrDefault(), nodes["Charges"].FirstOrDefault());
        (Charges, RechargeMs) = ((int?)charges?["Max"] ?? 0, (int?)charges?["Recharge"] ?? 0);
        Sheet = new JObject
        {
            ["id"] = text.id, ["act"] = (int)text.act, ["nam"] = text.nam, ["icon"] = text.icon, ["desc"] = text.desc,
            ["autoHRange"] = range?["hrange"] ?? 0, ["autoVRange"] = range?["vrange"] ?? 0,
            ["autoHoldAtRange"] = text.act == SkillAction.Auto && (bool?)range?["holdAtRange"] == true,
            ["regMana"] = -((int?)Press(0)?.Header["Cost"] ?? 0), ["charges"] = Charges, ["cd"] = charges?["UseCD"] ?? cooldown?["CD"] ?? 0,
            ["cdFlat"] = charges != null
        };
    }

    public SkillText Text { get; }

    /// <summary>The same in the forge's format, once somebody has asked for it.</summary>
    public (string Data, string Layout)? Graph { get; set; }

    /// <summary>The client's record.</summary>
    public JObject Sheet { get; }

    public int Charges { get; }
    public int RechargeMs { get; }

    /// <summary>Only held skills have it.</summary>
    public SkillPhase? Release { get; }
    public SkillPhase? Tick { get; }
    public SkillPhase? End { get; }

    public IEnumerable<SkillPhase> All => presses.Values.Concat(new[] { Release, Tick, End }.OfType<SkillPhase>());

    public SkillPhase? Press(int index) => presses.GetValueOrDefault(index);

    /// <summary>The same skill for those who have learned more, or this one if that is about another skill.</summary>
    public SkillRules With(Improvement more)
    {
        if (more.skill != Text.id) return this;
        if (improved.TryGetValue(more, out var known)) return known;
        var graph = new JArray(Text.graph.Select(header => header.DeepClone()));
        foreach (var node in graph.Descendants().OfType<JObject>().Where(node => (string?)node["Name"] == more.node).ToList())
        {
            foreach (var (field, factor) in more.by ?? [])
                if ((float?)node[field] * factor is { } value) node[field] = value % 1 == 0 ? new JValue((int)value) : new JValue(value);
            if (more.then != null) node.AddAfterSelf(more.then.DeepClone());
            for (int again = 1; again < more.times; again++) node.AddAfterSelf(node.DeepClone());
        }
        return improved[more] = new SkillRules(Text with { graph = [.. graph.Children<JObject>()] });
    }

    SkillPhase? Phase(string name, StepStatus status) =>
        Text.graph.FirstOrDefault(h => (string?)h["Name"] == name) is { } header ? Phase(header, status, false) : null;

    SkillPhase Phase(JObject header, StepStatus status, bool isHeld) => new(header, Plan(header["Next"], status, isHeld));

    /// <summary>Gathers the nodes of a chain into attacks, between the questions to the client.</summary>
    SkillStep[] Plan(JToken? chain, StepStatus status, bool isHeld)
    {
        var (steps, nodes, last, after) = (new List<SkillStep>(), new List<JObject>(), (JObject?)null, 0);
        void Close(StepStatus its)
        {
            if (last != null) nodes.Add(last);
            if (nodes.Count > 0) steps.Add(new Deed(its, !isHeld && its is StepStatus.Success or StepStatus.Header, after, [.. nodes]));
            nodes.Clear();
            (last, after) = (null, 0);
        }

        foreach (var node in chain?.Children<JObject>() ?? [])
        {
            string name = (string)node["Name"]!;
            var question = SkillNodes.Question(node);
            if (question != null)
            {
                if (status != StepStatus.Success)
                    throw new InvalidDataException($"{name} comes too late: nothing can be asked there any more");
                // Other players see the dash at once, the other results with what follows.
                if (name == "Dash") nodes.Insert(0, node);
                Close(StepStatus.Pending);
                steps.Add(new Ask(question));
                // As the skill begins, everybody's figure of the player turns to the target.
                if (name is "Range" or "RangeMulti" or "DashToTarget") nodes.Add(node);
                // Whoever has not seen the pose begin sees the rest of it.
                if (name == "AnimationHitbox") last = node;
            }
            if (SkillNodes.Ways(node) is { } ways)
            {
                Close(status == StepStatus.Success ? StepStatus.Pending : status);
                steps.Add(new Fork(node, [.. ways.Select(way => Plan(way, status, isHeld))]));
                return [.. steps];
            }
            if (name == "Afterwards")
            {
                Close(status);
                (status, after) = (StepStatus.Header, Math.Max(0, (int?)node["Time"] ?? 0));
            }
            else if (question == null) nodes.Add(node);
        }
        Close(status);
        return [.. steps];
    }
}
