using Everglow.Entities;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Machines;

/// <summary>Shows or hides an NPC of the map, depending on the player's quests.</summary>
[ForArchives]
public sealed class NPCToggleMachine : Component
{
    public enum ToggleType { HIDE, SHOW }

    public List<MapMachineRequirement> Requirements = [], DoneRequirements = [];
    public int NPCMapID;
    public ToggleType toggleType = ToggleType.SHOW;

    Entity? npcEntity;

    protected override void OnEnabled()
    {
        npcEntity = Area.currentArea?.getMonsterByMonMapID(NPCMapID);
        if (npcEntity == null) return;
        Hear(npcEntity.OnGameObjectLoaded, _ => ToggleCheck());
        Hear(PlayerQuestData.OnQuestObjectiveUpdated, _ => ToggleCheck());
        if (Game.Instance is { } game) Hear(game.RefreshQuests, ToggleCheck);
        Hear(Entity.Revived, it =>
        {
            if (it == npcEntity) ToggleCheck();
        });
        ToggleCheck();
    }

    static bool CheckRequirements(List<MapMachineRequirement> all) => all.TrueForAll(static one => one.IsMet());

    /// <summary>The dead vanish by themselves, and are looked at when they rise.</summary>
    void ToggleCheck()
    {
        if (npcEntity is not { currentState: not Entity.State.Dead } || npcEntity.eGO.OrNull() is not { } body) return;
        bool isShown = (CheckRequirements(DoneRequirements) || CheckRequirements(Requirements)) == (toggleType == ToggleType.SHOW);
        if (body.IsActive != isShown) npcEntity.setActive(isShown);
    }
}
