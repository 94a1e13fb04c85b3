using Everglow.Engine.Animation;
using Everglow.World;

namespace Everglow.Machines;

/// <summary>Finds machines whose animation never says that it has ended, so that players wait for what they have done.</summary>
/// <remarks>For the check of the content.</remarks>
public static class EndlessStates
{
    const string End = $"{nameof(TransitionalState)}.{nameof(TransitionalState.GoTransition)}";

    /// <summary>Checks all maps of a content folder; returns one line for each such machine.</summary>
    public static List<string> Find(string content)
    {
        var faults = new List<string>();
        foreach (var (file, map) in MapTemplates.Open(content)) faults.AddRange(In(map).Select(fault => $"{file}: {fault}"));
        return faults;
    }

    internal static IEnumerable<string> In(SceneObject map)
    {
        var states = new List<TransitionalState>();
        map.GetAllBelow(states, true);
        foreach (var state in states)
            if (state.Object.Get<Animator>()?.Set is { } set
                && !set.States.Any(static one => one.Clip?.Calls.Any(static call => call.Method == End) == true))
                yield return $"no clip of '{state.Transform.Parent?.Object.Name}/{state.Object.Name}' calls {End} at its end";
    }
}
