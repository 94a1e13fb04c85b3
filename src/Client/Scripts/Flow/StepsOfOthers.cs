/*
 * Steps that set off other steps: a single one, those of a chosen state, or those of the state
 * under a collider. They call StartAction or StartActions directly and do not ask a manager to
 * change its present state. Missing targets are logged or passed over, and the first two can
 * switch an inactive target on before they start it.
 */
using Everglow.Engine.Physics;

namespace Everglow.Scripts;

/// <summary>Does another step, without a run.</summary>
[ForArchives]
public sealed class AS_ActionScript_DoAction : ActionScript
{
    public ActionScript? TargetActionScript;
    public bool EnableIfDisabled = true;

    public override void StartAction()
    {
        if (!TargetActionScript.IsAlive())
        {
            Log.Error($"You forgot to add the ActionScript on {Object.Name}");
            return;
        }
        if (EnableIfDisabled && !TargetActionScript.Object.IsActiveInScene) TargetActionScript.Object.IsActive = true;
        // A refused entry returns before the try, because Leave may only follow an entry that
        // succeeded; finally gives the entry back even if the other step throws.
        if (!CallDepth.TryEnter(this)) return;
        try { TargetActionScript.StartAction(); }
        finally { CallDepth.Leave(); }
    }
}

/// <summary>Runs the steps of another state, which need not be the present one.</summary>
[ForArchives]
public sealed class AS_ActionState_DoAllActions : ActionScript
{
    public ActionState? TargetActionState;
    public bool EnableIfDisabled = true;

    public override void StartAction()
    {
        if (!TargetActionState.IsAlive()) Log.Error($"You forgot to add the ActionState on {Object.Name}");
        else if (TargetActionState == myActionState) Log.Info($"You have an endless loop on {Object.Name} on the script AS_DoActionState");
        else
        {
            if (EnableIfDisabled && !TargetActionState.Object.IsActiveInScene) TargetActionState.Object.IsActive = true;
            TargetActionState.StartActions();
        }
    }
}

/// <summary>Runs the state that a collider lies on, such as the field under the pointer of a wheel.</summary>
[ForArchives]
public sealed class AS_IfColliding_DoActions : ActionScriptWithEndActions
{
    /// <summary>
    /// Shared by all instances, with room for 32 hits.
    /// </summary>
    static readonly Hit[] Found = new Hit[32];

    public Collider? targetCollider;

    public override void StartAction()
    {
        if (!targetCollider.IsAlive()) return;
        int count = Colliders.Touching(targetCollider, Found, new(~Layers.Mask("Ignore Raycast")));
        for (int i = 0; i < count; i++)
        {
            if (Found[i].Collider.Object.Get<ActionState>() is not { } state) continue;
            Log.Info($"{targetCollider.Object.Name} is over {state.Object.Name}");
            // The return must follow at once: the started steps may fill Found again, and only the
            // first hit with an ActionState is run.
            state.StartActions();
            return;
        }
        Log.Info($"{targetCollider.Object.Name}is Over nothing ");
    }
}
