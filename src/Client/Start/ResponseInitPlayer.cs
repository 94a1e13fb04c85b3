using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Items;
using Everglow.Settings;
using Everglow.Skills;
using Everglow.Social;

namespace Everglow.Start;

public sealed class ResponseInitPlayer : Response, ILeadsIn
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

    public ResponseInitPlayer() => Cmd = "initPlayer";

    public override void Execute()
    {
        // A server that keeps no preferences leaves the player his own.
        if (userPrefs != null) SettingsManager.ApplyUserPrefs(userPrefs);
        Entity.myPlayerData.Info = playerInfo ?? new();
        Entity.myPlayerData.ClassData.setSkills(Actions?.skillList);
        Entity.myPlayerData.houseItems = houseItems ?? [];
        Entity.myPlayerData.playerInventory = ReadInventory();
        GemUpgrade.DustDiscountPercent = gemDustDiscount;
        Loot.Bag.AddItems(loot);
        // A player with health is alive.
        if (user is { intState: (int)Entity.State.Dead, intHP: > 0 }) user.intState = (int)Entity.State.Alive;
        if (user != null) Player.createMainPlayer(user);
        if (Entity.mainPlayer is { } player && userPrefs is { PortraitPreference: > 0 and var frame })
            player.portraitFrame = (PortraitFrameId)frame;
        ChatCommandCatalog.ClearServerCommands();
        ChatCommandCatalog.AddServerCommands(commands ?? []);
        FriendsList.Init(friends);
        ParticlesManager.Instance?.SetPendingClassParticles(user?.particleList);
        ParticlesManager.Instance?.DrainPendingClassParticles(Entity.mainPlayer?.classBundle);
        Entity.mainPlayer?.AcquireClassBundle();
        PlayerInfo.RaiseMoneyUpdated();
        Visit.Began.Raise();
        Tellum.Instance?.sendRequest(new RequestFirstJoin());
    }

    Inventory ReadInventory()
    {
        var owned = new Inventory(items ?? []);
        owned.InitPatterns(patterns);
        owned.InitClassItems(classItems);
        owned.InitClassSkills(classSkills);
        owned.InitClassPassives(classPassives);
        if (user != null) owned.LoadQuickslot(user.charid);
        return owned;
    }
}
