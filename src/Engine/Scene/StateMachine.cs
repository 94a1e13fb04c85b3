using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>Keeps at most one of its object's children active.</summary>
[ForArchives]
public class StateMachine : Component
{
    const int MostDetours = 100;

    public SceneObject? Current { get; private set; }
    /// <summary>The state that is entered at the start.</summary>
    public SceneObject? Default { get; set; }
    /// <summary>Whether changing to the current state leaves it and enters it again.</summary>
    public bool AllowReentry { get; set; }

    protected override void OnCreated()
    {
        for (int i = 0; i < Transform.Children.Count; i++) Transform.Children[i].Object.IsActive = Transform.Children[i].Object == Current;
    }

    protected override void OnStart() => Begin();

    /// <summary>Enters the default state now, if none has been entered.</summary>
    public void Begin()
    {
        if (Current == null && Default.IsAlive()) Change(Default.Name);
    }

    public void Change(string state)
    {
        var next = Object.Find(state);
        if (next == null || next == Current && !AllowReentry) return;
        // Leaving a state may enter another one, which must be left too.
        for (int detours = 0; Current != null; detours++)
        {
            if (detours == MostDetours)
            {
                Log.Error($"{Object.Path}: its states enter each other without end");
                return;
            }
            Exit();
        }
        Current = next;
        next.IsActive = true;
    }

    /// <summary>Leaves the current state.</summary>
    public void Exit()
    {
        if (Current is not { } old) return;
        Current = null;
        old.IsActive = false;
    }
}
