using System.Numerics;

namespace Everglow.Entities;

/// <summary>A monster, or somebody of the map's own people.</summary>
public sealed class Monster : Entity
{
    readonly int maxHP;
    int id;

    /// <param name="mapID">Its number in the map; a preview uses the record's own.</param>
    public Monster(int mapID, Monbranch branch, bool isInGame)
    {
        type = EntType.Monster;
        (monMapID, ID, inGame, data) = (mapID, branch.MonID != 0 ? branch.MonID : branch.ID, isInGame, branch);
        Name = branch.strMonName ?? branch.Name ?? "";
        Subtitle = branch.strSubtitle ?? branch.Subtitle ?? "";
        (Level, maxHP, HP) = (branch.Level, branch.intHPMax, branch.intHP > 0 ? branch.intHP : branch.intHPMax);
        (MaxRP, RP, ResourceColor) = (branch.intRPMax, branch.intRP, branch.intRPColor);
        (Frame, X, Y) = (branch.strFrame, branch.x, branch.y);
        startPosition = new(branch.x, branch.y, 0);
        (reactionType, apopID, Bundle, Linkage) = (branch.reactionType, branch.apopID, branch.Bundle, branch.strLinkage);
        Scale = branch.Scale == 0 ? Vector3.One : new Vector3((float)branch.Scale, (float)branch.Scale, 1);
        if (branch.intState == 0) currentState = State.Dead;
        direction = branch.direction;
        SetGender(branch.Gender);
        equips = branch.equippedItems;
        showCloak = true;
        customization = new()
        {
            SkinColor = branch.SkinColor, HairColor = branch.HairColor, EyeColor = branch.EyeColor,
            BaseColor = branch.BaseColor, TrimColor = branch.TrimColor, AccessoryColor = branch.AccessoryColor,
            HairID = branch.HairID, HairName = branch.HairName, HairBundle = branch.HairBundle,
        };
        ApplyReplicatedAuraOpacity(branch.auraOpacity);
        MetaData = $"Name:{Name} ID:{ID} MonMapID:{monMapID} Frame:{Frame} Linkage:{Linkage} Bundle:{Bundle?.ID}";
    }

    public Monbranch data { get; }

    /// <summary>Its number in the map, by which messages name it.</summary>
    public int monMapID
    {
        get => id;
        private init
        {
            id = value;
            TargetString = "m:" + value.ToString(CultureInfo.InvariantCulture);
        }
    }

    public override int MaxHP => maxHP;
    public bool NoTurn => data.NoTurn;

    /// <summary>Makes it appear where the map wants it.</summary>
    public void spawnMonster()
    {
        if (avtGO.IsAlive() || data.Staff && !Game.IsStaffServer) return;
        setupAvatar();
    }

    public override void init()
    {
        eGO = new SceneObject(TargetString, Game.getEntityContainer().Transform) { Layer = Layers.Find("Entities") };
        eGO.Add<Engine.Graphics.SortingGroup>();
        eGO.Add<World.Depth.ZOffset>();
        eGO.Add<Targeting.Targetable>();
        eGO.Transform.Position = startPosition;
        direction = direction;
    }

    public override void Spawn()
    {
        setActive(true);
        if (IsHumanoid() || !eGO.IsAlive()) return;
        var sign = eGO.Transform.Scale.X < 0 ? -1 : 1;
        eGO.Transform.Scale = new(Scale.X * sign, Scale.Y, 1);
        eGO.Transform.Position = startPosition;
    }
}
