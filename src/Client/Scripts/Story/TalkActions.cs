using Everglow.Fight;
using Everglow.Items;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>A step that begins a talk, which nobody does in a fight.</summary>
public abstract class TalkAction : ActionScript
{
    public sealed override void StartAction()
    {
        if (!IsReady()) return;
        if (Combat.Instance?.inCombat() == true)
            Combat.Instance.DisplayCombatMessage("Please exit combat before performing this action", true);
        else Talk();
    }

    /// <summary>Whether the step is set up.</summary>
    protected virtual bool IsReady() => true;
    protected abstract void Talk();
}

/// <summary>Opens a dialog.</summary>
[ForArchives]
public sealed class AS_OpenApop : TalkAction
{
    public int apopID = 1;

    public override string CustomInspectorName() => $"Open APOP ({apopID})";
    protected override void Talk() => Apop.OpenNewest(apopID);
}

/// <summary>Opens one of several dialogs.</summary>
[ForArchives]
public sealed class AS_OpenApopFromList : TalkAction
{
    public List<int> apopIDs = [];
    public ListSelectionMode selectionMode;
    int lastApopIndex = -1;

    public override string CustomInspectorName() => $"Open APOP ({Labels.Count(apopIDs, selectionMode, "apops") ?? " NONE SET! "})";

    protected override bool IsReady()
    {
        if (apopIDs is { Count: > 0 }) return true;
        Log.Error($"{Object.Name} used AS_OpenApopFromList but the APOP ID list is empty!");
        return false;
    }

    protected override void Talk() => Apop.OpenNewest(ListUtil.GetNext(apopIDs, selectionMode, ref lastApopIndex));
}

/// <summary>Talks to an NPC as if the player had pressed his speech bubble.</summary>
[ForArchives]
public sealed class AS_OpenApop_ByPadID_WithInteract : TalkAction
{
    public int spawnPadID = -1;

    public override string CustomInspectorName() => $"Open APOP ({spawnPadID})";

    protected override void Talk()
    {
        if (spawnPadID == -1)
        {
            Log.Error($"ActionScript {Object.Name} attempted to search for a monster spawn pad that was -1. Please fix.");
            return;
        }
        string name = "m:" + spawnPadID.ToString();
        if (Game.getEntityContainer().Find(name) is not { } npc)
        {
            Log.Error($"AS_OpenApop_ByPadID_WithInteract on {Object.Name} could not find an entity with the name {name} in the "
                + "EntitiesContainer."
                + " Please check that the spawn pad ID is correct and that the corresponding entity exists.");
            return;
        }
        Apop.ResetCooldown();
        npc.GetBelow<NPCButton>()?.Interact();
    }
}

[ForArchives]
public sealed class AS_OpenShop : ActionScript
{
    public int shopID = 1;

    public override string CustomInspectorName() => $"Open Shop ({shopID})";

    public override void StartAction()
    {
        if (Shop.IsOpen) Log.Info("There is already an open Shop. Please exit before trying to open another.");
        else PendingRequests.Send(new RequestLoadShop(shopID));
    }
}

/// <summary>Plays a film of the story.</summary>
[ForArchives]
public sealed class AS_DialogCutscene : ActionScript
{
    public int dialogID = 1;

    public override string CustomInspectorName() => $"Dialog ID# {dialogID}";
    public override void StartAction() => Cutscenes.Play(dialogID);
}

/// <summary>Plays a film of the story, and leads on when it is over, whoever has begun it.</summary>
[ForArchives]
public sealed class AS_DialogCutscene_WithEndActions : ActionScriptWithEndActions
{
    public int dialogID = 1;

    public override string CustomInspectorName() => $"Dialog ID# {dialogID}";
    public override void StartAction() => Cutscenes.Play(dialogID);

    protected override void OnEnabled() => Hear(Cutscenes.DialogEnd, OnDialogEnded);

    protected override void OnDisabled() { }

    void OnDialogEnded(int id)
    {
        if (id == dialogID) EndAction();
    }
}
