using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Scripts;

namespace Everglow.Client.Tests.Scripts;

public sealed class EmptyStepTests
{
    [Fact]
    public void A_step_that_a_map_leaves_empty_breaks_nothing()
    {
        using var run = new GameRun();
        run.Enter();
        var faults = new List<string>();
        foreach (var kind in typeof(AS_Mover).Assembly.GetTypes())
            if (kind.IsSubclassOf(typeof(ActionScript)) && !kind.IsAbstract) run.Do(() => Try(kind, faults));
        run.Frames(100);
        // Some say what they miss, as an error; none may throw.
        faults.AddRange(run.TakeErrors().Where(static error => error.Contains("Exception", StringComparison.Ordinal)));
        Assert.Empty(faults);
    }

    static void Try(Type kind, List<string> faults)
    {
        try
        {
            var step = (ActionScript)new SceneObject(kind.Name).Add(kind);
            _ = step.InspectorName;
            step.StartAction();
            if (step is ActionScriptIf condition) condition.GetIfResult();
        }
        catch (Exception fault) { faults.Add($"{kind.Name}: {fault}"); }
    }
}
