using Everglow.Engine.Scene;

namespace Everglow.Engine.Input;

/// <summary>Actions that are enabled and disabled together.</summary>
public sealed class ActionMap(string name)
{
    static readonly List<ActionMap> Running = [];

    readonly Dictionary<string, BoundAction> actions = [];
    int switchedOn;

    public string Name { get; } = name;
    public IReadOnlyCollection<BoundAction> Actions => actions.Values;

    /// <summary>Whether its actions report input. Buttons pressed before or in the frame of enabling are not reported.</summary>
    public bool Enabled
    {
        get => Running.Contains(this);
        set
        {
            if (value == Enabled) return;
            if (value)
            {
                Running.Add(this);
                switchedOn = Host.Current.Clock.Frame;
                foreach (var action in actions.Values) action.Reset();
                return;
            }
            Running.Remove(this);
            foreach (var action in actions.Values) action.Clear();
        }
    }

    /// <summary>Call it after enabling to report buttons that were pressed in this very frame too.</summary>
    public void CatchUp()
    {
        switchedOn = -1;
        foreach (var action in actions.Values) action.CatchUp();
    }

    public BoundAction? Get(string name) => actions.GetValueOrDefault(name);

    /// <summary>Adds an action that any of the given controls triggers.</summary>
    public BoundAction Add(string name, params string[] paths)
    {
        var action = new BoundAction(this, name);
        foreach (string path in paths) action.Bindings.Add(new(path));
        actions.Add(name, action);
        return action;
    }

    internal static void Join() => Running.Clear();

    internal static void UpdateAll()
    {
        // A listener may enable and disable maps, this one included.
        for (int i = Running.Count - 1; i >= 0; i--)
        {
            if (i >= Running.Count) continue;
            var map = Running[i];
            bool isNew = map.switchedOn == Host.Current.Clock.Frame;
            foreach (var action in map.actions.Values)
            {
                if (!map.Enabled) break;
                action.Update(isNew);
            }
        }
    }
}
