/*
 * Script conditions about the main player and the current map: distance, level, items, map, NPCs
 * and shape. GetIfResult works out each answer anew from Entity.mainPlayer, Entity.myPlayerData or
 * Area.currentArea. If_PlayerHasItem and If_PlayerTransformed can also restart their state by
 * themselves with liveUpdate, the first through an inventory signal and the second by comparing at
 * each update. The others answer only when asked.
 */
using System.Numerics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>Holds near something, or far from it.</summary>
[ForArchives]
public sealed class If_Distance : ActionScriptIf
{
    public float RequiredDistance = 5;
    /// <summary>Without one it is the step's own place.</summary>
    public Transform? TargetTransform;
    public bool WithinDistance = true;
    /// <summary>Whether the player is told once that he stands wrong.</summary>
    public bool useNotify = true;
    public string NotifyMessage = "Get closer.";
    /// <summary>
    /// Set with the message and cleared when the condition holds, so the player is told once for
    /// each time he stands wrong, not at each question.
    /// </summary>
    bool notificationShown;

    public override string CustomInspectorName() => $"If Player Is {(WithinDistance ? "Within" : "Outside")} {RequiredDistance} Units";

    public override bool GetIfResult()
    {
        // Without a player object the answer is false for both directions, even when
        // WithinDistance is off.
        if (Entity.mainPlayer?.getGameObject().OrNull() is not { } player)
        {
            Log.Warning($"If_Distance: Main Player is null on {Object.Name}.");
            return false;
        }
        Vector3 here = player.Transform.WorldPosition, there = (TargetTransform.OrNull() ?? Transform).WorldPosition;
        // Depth is left out: from the origin to (3, 4, 50) the distance is 5, which is still
        // within 5.
        float distance = Vector2.Distance(new(here.X, here.Y), new(there.X, there.Y));
        // Exactly at the required distance both directions hold.
        if (WithinDistance ? distance <= RequiredDistance : distance >= RequiredDistance)
        {
            notificationShown = false;
            return true;
        }
        if (useNotify && !notificationShown && !string.IsNullOrWhiteSpace(NotifyMessage))
        {
            UINotify.Show(NotifyMessage, 3);
            notificationShown = true;
        }
        return false;
    }
}

/// <summary>Holds for players of some levels.</summary>
[ForArchives]
public sealed class If_Player_Level : ActionScriptIf
{
    public If.CompareType compareType = If.CompareType.GreaterThanOrEqualTo;
    public int level = 1;
    public bool debugMessages;

    public override string CustomInspectorName() => $"If Player Level {compareType} {level}";

    public override bool GetIfResult()
    {
        // Without a main player no comparison is made and the answer is false, even for a
        // comparison such as "less than".
        bool holds = Entity.mainPlayer is { } player && If.Compare(player.Level, level, compareType);
        // This branch takes the case of a missing player, so the next one can read the level
        // without a check.
        if (debugMessages && Entity.mainPlayer == null) Log.Warning("If Player Level could not find Entity.mainPlayer.");
        else if (debugMessages)
            Log.Info($"Player Level IF Result: {holds}\nPlayer Level: {Entity.mainPlayer!.Level}\n"
                + $"Condition: {compareType}\nRequired Level: {level}");
        return holds;
    }
}

/// <summary>Holds while the player owns an item.</summary>
[ForArchives]
public sealed class If_PlayerHasItem : ActionScriptIf
{
    public int itemID = 1;
    public bool liveUpdate = true, debugMessages;

    public override string CustomInspectorName() => $"If Player Has Item ID# {itemID}";

    /// <summary>
    /// It listens even when liveUpdate is off and looks at the switch on each signal, so the switch
    /// can be changed while the step is enabled.
    /// </summary>
    protected override void OnEnabled() => Hear(Entity.myPlayerData.playerInventory.itemUpdated, item =>
    {
        if (!liveUpdate || item == null) return;
        if (debugMessages)
            Log.Warning(item.ID == itemID ? $"Item #{itemID} was updated. Restarting the ActionState."
                : $"Item #{item.ID} was updated, but this IF is looking for Item #{itemID}.");
        // Any update of the item restarts the state, not only gaining or losing it; GetIfResult
        // then decides anew.
        if (item.ID == itemID) RestartState();
    });

    public override bool GetIfResult()
    {
        bool holds = Entity.myPlayerData.playerInventory.isItemInInventory(itemID);
        if (debugMessages)
            Log.Warning(holds ? $"Item #{itemID} found in inventory. Continuing." : $"Item #{itemID} was not found in inventory.");
        return holds;
    }
}

/// <summary>Holds while the player does not own an item.</summary>
[ForArchives]
public sealed class If_PlayerDoesNotHaveItem : ActionScriptIf
{
    public int itemID = 1;
    public bool debugMessages;

    public override string CustomInspectorName() => $"If Player Does Not Have Item ID# {itemID}";

    public override bool GetIfResult()
    {
        bool owns = Entity.myPlayerData.playerInventory.isItemInInventory(itemID);
        if (debugMessages)
            Log.Warning(owns ? $"Player has Item #{itemID}. IF condition failed." : $"Player does not have Item #{itemID}. Continuing.");
        // Not the plain opposite of If_PlayerHasItem: while there is no main player this fails
        // too, though the item is not owned.
        return Entity.mainPlayer != null && !owns;
    }
}

/// <summary>Holds in one map.</summary>
[ForArchives]
public sealed class If_PlayerInMap : ActionScriptIf
{
    public string MapName = "Kessford";

    public override string CustomInspectorName() => $"If Player In Map ({MapName})";
    /// <summary>
    /// Upper and lower case are alike, so "kessford" fits too. Without a current area the answer is
    /// false.
    /// </summary>
    public override bool GetIfResult() =>
        Area.currentArea is { } area && (area.mapName ?? "").Equals(MapName, StringComparison.OrdinalIgnoreCase);
}

/// <summary>Holds while an NPC is in the map, or in one cell of it.</summary>
[ForArchives]
public sealed class If_NPCInMap : ActionScriptIf
{
    public int NPCMapID;
    public string Cell = "";

    public override string CustomInspectorName() => $"If NPC {NPCMapID} In Map{(string.IsNullOrEmpty(Cell) ? "" : $" (Cell: {Cell})")}";
    /// <summary>
    /// Without a Cell the NPC may stand anywhere in the map. Cell names are compared exactly, upper
    /// and lower case included, unlike the map name above.
    /// </summary>
    public override bool GetIfResult() =>
        Area.currentArea?.getMonsterByMonMapID(NPCMapID) is { } npc && (string.IsNullOrEmpty(Cell) || npc.Frame == Cell);
}

/// <summary>Holds while the player has the shape of a monster, or has not.</summary>
[ForArchives]
public sealed class If_PlayerTransformed : ActionScriptIf
{
    public enum Mode { AnyTransformation, NotTransformed, SpecificBIDs }

    public Mode mode;
    /// <summary>The archives and the name of the shapes that count.</summary>
    public List<int> monsterBID = [];
    public string linkage = "";
    public bool debugMessages, liveUpdate;
    /// <summary>
    /// The answer is remembered, not the shape, so changing from one wanted shape to another
    /// restarts nothing.
    /// </summary>
    bool lastResult;

    public override string CustomInspectorName() => mode != Mode.SpecificBIDs ? $"If Player {mode}"
        : "If Player Transformed Into BID "
            + $"[{string.Join(", ", monsterBID)}]{(string.IsNullOrWhiteSpace(linkage) ? "" : $" ({linkage.Trim()})")}";

    /// <summary>
    /// Takes the present answer as the start, so a shape worn already at enabling does not count as
    /// a change.
    /// </summary>
    protected override void OnEnabled() => lastResult = Holds;

    protected override void OnUpdate()
    {
        if (!liveUpdate || Holds == lastResult) return;
        bool isFound = MyActionStateFound();
        // Leaves lastResult as it was while actions run, so the change is seen again in a later
        // update and the restart follows once they end. If the answer turns back before that, no
        // restart comes.
        if (isFound && myActionState!.IsRunningActions()) return;
        // Noted even when no state was found; such a change is then not tried again.
        lastResult = Holds;
        if (isFound) RestartState();
    }

    static MonsterShape? Shape => Entity.mainPlayer?.Figure.Shape.Present;

    /// <summary>
    /// The player is checked first because a missing one has no shape either and would otherwise
    /// pass as NotTransformed.
    /// </summary>
    bool Holds => Entity.mainPlayer != null && mode switch
    {
        Mode.AnyTransformation => Shape != null,
        Mode.NotTransformed => Shape == null,
        _ => Shape is { Bundle.ID: > 0 } shape && IsWanted(shape),
    };

    /// <summary>
    /// Both filters must agree, and an empty one is skipped: with the list [12] and no name, any
    /// shape of bundle 12 fits; with a name and no list, the bundle does not matter.
    /// </summary>
    bool IsWanted(MonsterShape shape)
    {
        bool anyName = string.IsNullOrWhiteSpace(linkage);
        // With neither a list nor a name nothing fits, so SpecificBIDs left blank does not act
        // like AnyTransformation.
        if (monsterBID.Count == 0 ? anyName : !monsterBID.Contains(shape.Bundle.ID)) return false;
        // Blanks around the wanted name and the case of letters do not matter: " Wolf " fits a
        // shape named "wolf".
        return anyName || linkage.AsSpan().Trim().Equals(shape.Linkage, StringComparison.OrdinalIgnoreCase);
    }

    public override bool GetIfResult()
    {
        bool holds = Holds;
        if (debugMessages && Entity.mainPlayer == null) Log.Warning("If Player Transformed could not find Entity.mainPlayer.");
        else if (debugMessages)
            Log.Info($"Player Transformed IF Result: {holds}\nMode: {mode}\n"
                + $"isMonTransformed: {Shape != null}\nBundle ID: {Shape?.Bundle.ID}\nLinkage: {Shape?.Linkage}");
        return holds;
    }
}
