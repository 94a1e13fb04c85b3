using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Animation;

/// <summary>One state of an animator: a clip under a name.</summary>
public sealed class AnimatorState(string name, Clip? clip, bool loop = false, string? next = null)
{
    public string Name { get; } = name;
    public Clip? Clip { get; } = clip;
    public bool Loop { get; } = loop;
    /// <summary>The state that plays when the clip has ended.</summary>
    public string? Next { get; } = next;
    /// <summary>Seconds of the blend from the previous pose into this state; 0 switches at once.</summary>
    public float Blend { get; init; }
    /// <summary>Shortest blend out of this state in seconds, for example for getting up.</summary>
    public float BlendOut { get; init; }
    internal int Hash { get; } = Animator.Hash(name);
    internal float Length => Clip is { Length: > 0.001f } clip ? clip.Length : Clip == null ? 1 : 0.001f;

    /// <summary>For each track of the clip, its index in the list of all values that the set animates.</summary>
    internal int[] Slots = [];
    /// <summary>Indices of the values that only other states animate.</summary>
    internal int[] Others = [];
}

/// <summary>The states that an animator can play, in the order of the file; the first one is the default.</summary>
public sealed class AnimatorSet
{
    readonly Dictionary<string, AnimatorState> byName = new(StringComparer.Ordinal);
    readonly Dictionary<string, string> triggers = new(StringComparer.Ordinal);
    readonly Dictionary<string, (string On, string Off)> bools = new(StringComparer.Ordinal);

    public AnimatorSet(string name, params AnimatorState[] states)
    {
        (Name, States) = (name,
            [.. states.Select(state =>
                new AnimatorState(state.Name, state.Clip, state.Loop, state.Next) { Blend = state.Blend, BlendOut = state.BlendOut })]);
        var slots = new Dictionary<(string, string), int>();
        foreach (var state in States)
        {
            if (!byName.TryAdd(state.Name, state)) Log.Warning($"{name} has two states '{state.Name}'");
            if (state.Clip == null) continue;
            state.Slots = new int[state.Clip.Tracks.Count];
            for (int i = 0; i < state.Slots.Length; i++)
            {
                var (path, set) = (state.Clip.Tracks[i].Path, state.Clip.Tracks[i].Set);
                if (!slots.TryGetValue((path, set), out state.Slots[i])) slots[(path, set)] = state.Slots[i] = slots.Count;
            }
        }
        Moved = [.. slots.OrderBy(slot => slot.Value).Select(slot => slot.Key)];
        foreach (var state in States) state.Others = [.. Enumerable.Range(0, Moved.Length).Except(state.Slots)];
    }

    public string Name { get; }
    public IReadOnlyList<AnimatorState> States { get; }

    /// <summary>Every value that any clip animates: path and member.</summary>
    internal (string Path, string Set)[] Moved { get; }

    public AnimatorState? Find(string state) => byName.GetValueOrDefault(state);

    /// <summary>Lets a trigger play a state.</summary>
    public void AddTrigger(string name, string state) => triggers[name] = state;

    /// <summary>Maps a bool to two states.</summary>
    public void AddBool(string name, string on, string off) => bools[name] = (on, off);

    internal bool Trigger(string name, out string state) => triggers.TryGetValue(name, out state!);
    internal bool Bool(string name, bool value, out string state)
    {
        bool isKnown = bools.TryGetValue(name, out var states);
        state = value ? states.On : states.Off;
        return isKnown;
    }

    internal static AnimatorSet Read(FileElement root)
    {
        float blend = root.Number("blend", 0);
        var elements = root.All("State");
        var names = elements.ConvertAll(state => state.Text("name"));
        var set = new AnimatorSet(root.FileName, [.. elements.Select((state, i) => new AnimatorState(
            names[i],
            state.Find("clip") is { } clip ? (Clip?)state.Load(typeof(Clip), clip) : null,
            state.Flag("loop"),
            state.Find("next") == null ? null : Known(state, "next"))
        {
            Blend = state.Number("blend", blend),
            BlendOut = state.Number("blendOut", 0),
        })]);
        foreach (var trigger in root.All("Trigger")) set.AddTrigger(trigger.Text("name"), Known(trigger, "state") ?? "");
        foreach (var choice in root.All("Bool")) set.AddBool(choice.Text("name"), Known(choice, "on") ?? "", Known(choice, "off") ?? "");
        return set;

        string? Known(FileElement from, string attribute)
        {
            string state = from.Text(attribute);
            if (names.Contains(state)) return state;
            if (state != "") from.Fault($"there is no state '{state}'.{Suggest.From(state, names)}");
            return null;
        }
    }
}
