using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>Takes the player to another map.</summary>
[ForArchives]
public class AS_JoinMap : ActionScript, ITrigger
{
    public string mapName = "Kessford", TargetCell = "Enter", TargetSpawnPad = "Spawn";
    public bool NotAlowedDuringCombat, AskFirst = true;
    public string popupTitle = "Change Map", popupMessage = "Do you want to go to @mapname?", popupYes = "Go", popupNo = "Stay";
    /// <summary>A film that plays before the journey; 0 for none.</summary>
    public int OptionalCutsceneID;

    MapQuestion Question => field ??= new(this, myActionState is { StartsByItself: true });

    public override string CustomInspectorName() => $"/Join Map ({mapName})";

    public override void StartAction()
    {
        if (NotAlowedDuringCombat && Entity.mainPlayer is { isInCombat: true }) return;
        if (!AskFirst) MoveToArea();
        else Question.Ask(popupTitle, Util.Fill(popupMessage, "@mapname", mapName), popupYes, MoveToArea, popupNo, blocksScreen: false);
    }

    void MoveToArea()
    {
        if (OptionalCutsceneID < 1) ChangeMap();
        else Cutscenes.Play(OptionalCutsceneID, then: () =>
        {
            // The film may outlast the map.
            if (this.IsAlive()) ChangeMap();
        });
    }

    void ChangeMap()
    {
        GameWindows.CloseAll();
        Journey.Begin(new RequestMoveToArea(Entity.mainPlayer?.Name ?? "", mapName, "", TargetCell, TargetSpawnPad));
    }

    void ITrigger.Enter(Collider other) { }
    void ITrigger.Stay(Collider other) { }

    /// <summary>Who walks away does not want to go.</summary>
    void ITrigger.Exit(Collider other)
    {
        if (Entity.mainPlayer?.TargetString == other.Object.Name) Question.TakeBack();
    }
}

/// <summary>The same, as older maps call it.</summary>
[ForArchives]
public sealed class AS_OBSOLETE_TransferToMap : AS_JoinMap
{
    public override string CustomInspectorName() => "OBSOLETE!!! USE AS_JoinMap instead!";
}

/// <summary>Takes the player to another cell of the map.</summary>
[ForArchives]
public sealed class AS_GotoCell : ActionScript
{
    public string cell = "Enter", pad = "Spawn";
    /// <summary>A film that begins together with the journey; 0 for none.</summary>
    public int OptionalCutsceneID;

    public override string CustomInspectorName() => $"Goto Cell ({cell},{pad})";

    public override void StartAction()
    {
        if (OptionalCutsceneID > 0) Cutscenes.Play(OptionalCutsceneID);
        Area.currentArea?.GoToCell(cell, pad);
    }
}

/// <summary>Chooses where the player respawns in this map.</summary>
[ForArchives]
public sealed class AS_SetRespawn : ActionScript
{
    public string respawnCell = "", respawnPad = "";

    public override string CustomInspectorName() => $"Set Respawn ({respawnCell},{respawnPad})";
    public override void StartAction() => RespawnBind.Set(respawnCell, respawnPad);
}
