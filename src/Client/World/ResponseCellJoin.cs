using Everglow.Assets;
using Everglow.Audio;
using Everglow.Entities;

namespace Everglow.World;

public sealed class ResponseCellJoin : Response, ILeadsIn
{
    public string? Frame;
    public string? Pad;
    public float x;
    public float y;
    public bool isGoTo;
    public bool serverSpawn;
    public List<cellEntityData>? entities;
    public List<Monbranch>? monsterSpawns;

    public ResponseCellJoin() => Cmd = "CellJoin";

    public override void Execute()
    {
        Journey.End();
        if (Area.currentArea is not { } area) return;
        BringMonsters(area);
        foreach (var state in entities ?? [])
            if (area.GetEntityByTargetString(state.targetString) is { } entity && !CellRandomizer.StaysDead(entity, state.State))
                state.ApplyTo(entity);
        var placed = isGoTo || serverSpawn ? Entity.mainPlayer : null;
        if (placed != null)
        {
            (placed.X, placed.Y, placed.gotoPositionPending) = (x, y, true);
            placed.eGO.OrNull()?.Get<MovementController>()?.Stop();
        }
        area.HasKeptPlace = serverSpawn;
        if (area.prefab is not { } map) return;
        if (map.changeCell(Frame, Pad)) AudioManager.Play("SFX_Cell_Travel");
        else
        {
            // The player will not be placed, so his movement has to be reported again.
            if (Entity.mainPlayer is { } lost) lost.gotoPositionPending = false;
            placed?.setLocalPosition(x, y);
            if (area.CurrentCell == null) area.Fail($"the map {area.mapName} has no cell '{Frame}'");
        }
        foreach (var state in entities ?? [])
        {
            if (area.GetEntityByTargetString(state.targetString) is not { isMainPlayer: false } entity) continue;
            entity.ApplyReplicatedAuraOpacity(state.auraOpacity);
            entity.ApplyReplicatedMonTransform(state.monTransformBundle, state.monTransformLinkage, state.monTransformScale,
                state.monTransformButtonIcon, state.monTransformButtonApopID);
            entity.AuraIcons.Replace(state.auraIcons);
        }
        // A player can arrive dead.
        if (Entity.mainPlayer is { currentState: Entity.State.Dead }) Entity.showRespawnUI();
        Tellum.Instance?.sendRequest(new RequestMoveOK());
    }

    /// <summary>Monsters with numbers below zero exist for one visit to a cell only.</summary>
    void BringMonsters(Area area)
    {
        foreach (var monster in area.Monsters.Values.Where(it =>
            it.monMapID < 0 && monsterSpawns?.Exists(kept => kept.MonMapID == it.monMapID) != true).ToList())
        {
            monster.DestroyGameObject();
            area.removeEntity(monster);
        }
        foreach (var branch in monsterSpawns ?? [])
            if (branch.intState != 0 && !area.Monsters.ContainsKey(branch.MonMapID) && !CellRandomizer.IsSuppressed(branch.MonMapID))
                area.addNewMonster(branch);
    }
}

/// <summary>The present state of an entity in the cell.</summary>
public sealed class cellEntityData
{
    public string? targetString;
    public float x;
    public float y;
    public int HP;
    public int PendingHP;
    public int RP;
    public Entity.State State;
    public Entity.Direction direction;
    public ComVector2? moveDirection;
    public float moveSpeed;
    public AssetBundleData? monTransformBundle;
    public string? monTransformLinkage;
    public float? monTransformScale;
    public string? monTransformButtonIcon;
    public int? monTransformButtonApopID;
    public Dictionary<string, float>? auraOpacity;
    public List<AuraIconData>? auraIcons;

    internal void ApplyTo(Entity entity)
    {
        entity.CatchUp(State);
        (entity.X, entity.Y, entity.HP, entity.PendingHP, entity.RP) = (x, y, HP, PendingHP, RP);
        entity.direction = direction;
        entity.figure.EndEmote();
        if (entity is Player player) player.StopWalking();
    }
}
