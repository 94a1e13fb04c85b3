using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Items;
using Everglow.Options;
using Everglow.Skills;
using Everglow.Social;
using Everglow.World;

namespace Everglow.Start;

public sealed class ResponseInitPlayer : Response
{
    public ComUserData? user;
    public UserPrefData? userPrefs;
    public PlayerInfo? playerInfo;
    public List<InventoryItem>? items;
    public List<InventoryItem>? loot;
    public List<PatternItem>? patterns;
    public List<HouseItem>? houseItems;
    public List<InventoryItem>? classItems;
    public Dictionary<int, Dictionary<int, ResponseActions.SkillData>>? classSkills;
    public Dictionary<int, List<ClassPassive>>? classPassives;
    public List<FriendObject>? friends;
    public List<ServerCommandData>? commands;
    public int gemDustDiscount;
    public ResponseEquipActions? Actions;

    const int StaffPanelAccess = 50;

    public ResponseInitPlayer() => Cmd = "initPlayer";

    public override void Execute()
    {
        SettingsManager.ApplyUserPrefs(userPrefs ?? new(false));
        Entity.myPlayerData.Info = playerInfo ?? new();
        Entity.myPlayerData.ClassData.setSkills(Actions?.skillList);
        Entity.myPlayerData.houseItems = houseItems ?? [];
        if (user is { intState: (int)Entity.State.Dead, intHP: > 0 }) user.intState = (int)Entity.State.Alive;       // who has health stands
        if (user != null) Player.createMainPlayer(user);
        ChatCommandCatalog.ClearServerCommands();
        ChatCommandCatalog.AddServerCommands(commands ?? []);
        ParticlesManager.Instance?.SetPendingClassParticles(Actions?.particleList);
        ParticlesManager.Instance?.DrainPendingClassParticles(Entity.mainPlayer?.classBundle);
        Entity.mainPlayer?.AcquireClassBundle();
        PlayerInfo.RaiseMoneyUpdated();
        Game.Instance?.playerInfoPanel?.SetPlayerInfo(Entity.mainPlayer);
        if (Entity.mainPlayer?.hasAccess(StaffPanelAccess) == true) Game.Instance?.playerInfoPanel?.ShowDev();
        UIMiniMenu.Instance?.RefreshAccessButtons();
        Tellum.Instance?.sendRequest(new RequestFirstJoin());
    }
}

/// <summary>The preferences that the server keeps.</summary>
public sealed class UserPrefData
{
    public bool ShowHelm;
    public bool ShowCloak;
    public bool ShowPet;
    public bool ShowOtherCloaks;
    public bool ShowOtherPets;
    public int PortraitPreference;
    public bool Goto;
    public bool Friend;
    public bool Party;
    public bool Guild;
    public bool Whisper;
    public bool Duel;

    public UserPrefData() : this(true) { }

    public UserPrefData(bool all)
    {
        ShowHelm = ShowCloak = ShowPet = ShowOtherCloaks = ShowOtherPets = all;
        Goto = Friend = Party = Guild = Whisper = Duel = all;
    }
}
