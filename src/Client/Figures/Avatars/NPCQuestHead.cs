using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Shows the animated head of an entity inside a window.</summary>
public sealed class NPCQuestHead : Component
{
    const string SpriteLitShader = "Sprites/Lit", SpriteUnlitShader = Engine.Graphics.Shader.DefaultName;

    /// <summary>The parts of a player's copy that show its equipment instead of its bones.</summary>
    static readonly string[] BareParts =
    [
        "Bones/HeadBone/head", "Bones/HeadBone/head/fronthair", "Bones/BackHairBone/backhair",
        "Bones/HeadBone/head/face/EyeState/open/eyes", "Bones/HeadBone/head/face/EyeState/open/eyeslight",
        "Bones/HeadBone/head/face/EyeState/open/eyescolor", "Bones/HeadBone/head/face/EyeState/open/eyesblink",
    ];

    readonly List<Material> cloneMaterials = [];
    NPCLoader? npcloader;
    Entity? shown;
    SceneObject? coming;

    /// <summary>The entity whose head was last requested by number.</summary>
    [CodeOnly] public int NPCID { get; private set; }

    public void SetHead(Entity entity)
    {
        if (entity is not Player player)
        {
            SetNPCHead(entity.ID);
            return;
        }
        // If only the clothes have changed, the old head stays until the new one is ready.
        if (shown == entity) coming?.Destroy();
        else Clear();
        var worn = new Dictionary<EquipSpots, EquipItem>(player.equips ?? []);
        foreach (var spot in (EquipSpots[])[EquipSpots.Weapon, EquipSpots.Back, EquipSpots.Pet]) worn.Remove(spot);
        var holder = coming = new SceneObject("avatar", Transform);
        shown = entity;
        var avatar = holder.Add<HumanoidAvatar>();
        (avatar.character, avatar.hideFlame) = (new Player(player, worn), true);
        avatar.OnSetupComplete += _ =>
        {
            if (avatar.CC?.Object is not { } figure) return;
            foreach (var former in Transform.Children.ToList())
                if (former.Object != holder && former.Object != figure) former.Object.DestroyNow();
            coming = null;
            cloneMaterials.Clear();
            SetupAsset(figure, true);
        };
        avatar.Init();
    }

    /// <summary>Removes the head of anybody else, while this entity is still loading.</summary>
    public void WaitFor(Entity entity)
    {
        if (shown != entity) Clear();
    }

    public void SetNPCHead(int id)
    {
        Clear();
        NPCID = id;
        npcloader = new();
        npcloader.OnAssetLoaded += it => SetupAsset(it, false);
        npcloader.LoadNPCByID(id);
    }

    void Clear()
    {
        npcloader?.Dispose();
        (npcloader, shown, coming) = (null, null, null);
        Transform.ClearChildren();
        cloneMaterials.Clear();
    }

    /// <summary>Prepares a figure for a window: its head in the frame, idle, and without the lights of the world.</summary>
    public void SetupAsset(SceneObject? it, bool isPlayerClone)
    {
        if (it == null) return;
        PortraitVfxSilencer.AttachTo(it);
        var group = it.Get<SortingGroup>() ?? it.Add<SortingGroup>();
        (group.Enabled, group.SortingLayer, group.Order) = (true, "UI", 32000);
        it.Transform.SetParent(Transform);
        it.Transform.Position = default;
        Util.SetLayerRecursively(it, Layers.Find("UI"));
        if (it.Find("CameraFocus") is { } focus)
        {
            if (Object.Get<BoxCollider>() is { Bounds.Width: > 0 } frame && focus.Get<BoxCollider>() is { Bounds.Width: > 0 } face)
                it.Transform.Scale *= frame.Bounds.Width / face.Bounds.Width;
            var own = it.Transform.WorldPosition;
            it.Transform.WorldPosition =
                (own - focus.Transform.WorldPosition + Transform.WorldPosition) with { Z = Transform.WorldPosition.Z };
        }
        if (it.GetBelow<Animator>() is { } animator) animator.Enabled = false;
        var boxes = new List<BoxCollider>();
        it.GetAllBelow(boxes, true);
        foreach (var box in boxes) box.Destroy();
        foreach (string hand in (string[])["Bones/FrontHandBone", "Bones/BackHandBone"])
            if (it.Find(hand) is { } bone) bone.IsActive = false;
        var sprites = new List<SpriteRenderer>();
        it.GetAllBelow(sprites, true);
        foreach (var sprite in sprites)
        {
            sprite.Mask = MaskMode.Inside;
            if (sprite.Material?.Shader != SpriteLitShader) continue;
            var own = sprite.OwnMaterial();
            own.Shader = SpriteUnlitShader;
            cloneMaterials.Add(own);
        }
        var effects = new List<ParticleToggle>();
        Object.GetAllBelow(effects, true);
        foreach (var effect in effects) effect.Object.Destroy();
        if (!isPlayerClone) return;
        foreach (string path in BareParts)
            if (it.Find(path)?.Get<SpriteRenderer>() is { } bare) (bare.Sprite, bare.Enabled) = (null, false);
    }

    protected override void OnDestroyed()
    {
        npcloader?.Dispose();
        cloneMaterials.Clear();
    }
}
