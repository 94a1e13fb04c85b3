/*
 * Builds a figure in stages that wait for one another. Init finds the archive of characters,
 * MakeFigure creates a hidden figure from it, and loadAllEquip starts a loader for each part. The
 * loaders report to onBundleLoaded, which calls DressInTurn when all are done; Dress puts on the
 * armour first, then the rest. The figure appears when ArmorIsOn, the callback given to CC.Init,
 * calls ShowChar. Since loads end later, the steps after them check again that the avatar, CC and
 * character still exist.
 */
using System.Diagnostics;
using Everglow.Assets;
using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Figures;

/// <summary>The figure of an entity that wears equipment: a skeleton, dressed from up to five archives.</summary>
public sealed partial class HumanoidAvatar : Avatar
{
    /// <summary>
    /// Holds one loader for each spot. The loaders stay after loading, because Dress takes the
    /// assets from them, also when it runs again.
    /// </summary>
    readonly OrderedDictionary<EquipSpots, assetLoader> equipLoaders = [];
    readonly List<Action> recolored = [];
    const double DressingTime = 4;                 // milliseconds of each frame
    /// <summary>
    /// Static, so that all figures draw on the same time budget; DressInTurn resets it when the
    /// frame number changes.
    /// </summary>
    static (int Frame, TimeSpan Spent) dressing;

    AssetBundleLoader? figureLoader;
    bool waitsForTurn;
    /// <summary>
    /// isNewFigure tells ArmorIsOn that the armour comes from dressing and the figure must be
    /// shown, not from a mere change of colours.
    /// </summary>
    bool hasArmor, isNewFigure;

    /// <summary>Whether the figure is shown.</summary>
    public bool IsShown { get; private set; }

    [CodeOnly] public CustomizableCharacter? CC { get; private set; }

    public override AnimationEvents? getAnimationEvents() => CC?.Object.Get<AnimationEvents>();
    public override Animator? getAnimator() => CC?.Object.Get<Animator>();

    public override void Init()
    {
        activateFlame();
        if (character?.avt == this && Transform.Parent is { } above) above.Position = above.Position with { Z = 1 };
        Transform.Position = pos;
        if (SessionState.LoginData?.Characters_Bundle is { } characters) LoadAssetBundle(characters);
        else LoadCharacterBundleDataFromAPI();
    }

    async void LoadCharacterBundleDataFromAPI()
    {
        var record = (await CharCreateHairAndItems.Load()).character_bundle;
        // The avatar may have been destroyed during the wait.
        if (!this.IsAlive()) return;
        if (record != null) LoadAssetBundle(record);
        else HandleInitError("no archive of characters is known");
    }

    public async void LoadAssetBundle(AssetBundleData record)
    {
        figureLoader?.Dispose();
        var loader = figureLoader = new(record);
        bool isThere = await loader.LoadAsync();
        // The archive stays loaded while any figure uses it, so the next one needs no loading.
        if (!this.IsAlive() || character == null) loader.Dispose();
        else if (isThere) MakeFigure(loader);
        else if (loader.isError) HandleInitError(loader.Error!);
    }

    void MakeFigure(AssetBundleLoader loader)
    {
        var figure = loader.getGameObject("CustomizableCharacter")?.Instantiate(Transform);
        CC = figure?.Get<CustomizableCharacter>();
        if (CC == null)
        {
            HandleInitError("the archive of characters has no figure");
            return;
        }
        CC.SkipComposite = character!.skipCompositeOnBuild;
        CC.Init(ArmorIsOn);
        if (character.getArmorColors() is { } colors) CC.ArmorColor = colors;
        // The figure stays hidden until ShowChar, so that it is not seen undressed while its parts
        // load.
        CC.setActive(false);
        setupAndLoad();
    }

    public void setupAndLoad()
    {
        if (Transform.Parent?.Object is { } body)
        {
            if (body.Find("Apop") == null)
            {
                var anchor = new SceneObject("Apop", body.Transform);
                (anchor.Transform.Position, anchor.Transform.Scale) = (new(0, 9, 0), body.Transform.Scale);
            }
            var buttons = body.Get<ButtonAttach>() ?? body.Add<ButtonAttach>();
            // Removing first keeps the handler from being registered twice when this method runs
            // again.
            character!.OnGameObjectLoaded.Remove(ButtonFlip);
            character.OnGameObjectLoaded.Add(ButtonFlip);
            buttons.GetButtonParent();
            OffersButtons.Raise((character, buttons));
            body.Get<Targetable>()?.SetButton();
        }
        loadAllEquip();
    }

    public void loadAllEquip()
    {
        // The Head entry marks that loading has begun, so a second call does nothing until
        // ClearLoaders has emptied the dictionary.
        if (equipLoaders.ContainsKey(EquipSpots.Head) || character == null) return;
        equipLoaders.Add(EquipSpots.Head, new HelmLoader(this));
        equipLoaders.Add(EquipSpots.Armor, new ArmorLoader(this));
        foreach (var spot in character.equips?.Keys.ToList() ?? [])
            switch (spot)
            {
                case EquipSpots.Weapon: equipLoaders.Add(spot, new WeaponLoader(this)); break;
                case EquipSpots.Back: equipLoaders.Add(spot, new BackLoader(this)); break;
                // A pet that still lives is kept. The main player's may also be found by name when
                // petGO has lost it; a loader is added if neither gives one.
                case EquipSpots.Pet:
                    if (!character.petGO.IsAlive())
                        character.petGO = character.isMainPlayer ? FindExistingPet("Pet:" + character.TargetString) : null;
                    if (character.petGO == null) equipLoaders.Add(spot, new PetLoader(this));
                    break;
            }
        // A loader that is done at once may report before the others have started.
        var all = equipLoaders.Values.ToList();
        // The loops run over a copy, because a report during LoadItem may lead to code that
        // changes equipLoaders, which would break a direct enumeration.
        foreach (var loader in all) loader.myAvatar = this;
        foreach (var loader in all) loader.LoadItem();
    }

    /// <summary>Cancels a pet that is still loading.</summary>
    public void DropPet()
    {
        if (!equipLoaders.Remove(EquipSpots.Pet, out var former)) return;
        // The loader is already out of the dictionary here, so allLoaded no longer waits for it
        // when onBundleLoaded is called below.
        former.Dispose();
        // It may have been the last part that the figure waited for.
        if (!former.isDone) onBundleLoaded(EquipSpots.Pet);
    }

    public void LoadPet(EquipItem item)
    {
        if (equipLoaders.Remove(EquipSpots.Pet, out var former)) former.Dispose();
        var loader = new PetLoader(this) { myAvatar = this };
        equipLoaders.Add(EquipSpots.Pet, loader);
        loader.LoadItem();
    }

    public bool allLoaded() => equipLoaders.Values.All(loader => loader.isDone);

    public void helmLoaded(object? _) => onBundleLoaded(EquipSpots.Head);
    public void ArmorLoaded(object? _) => onBundleLoaded(EquipSpots.Armor);
    public void weaponLoaded(object? _) => onBundleLoaded(EquipSpots.Weapon);
    public void backLoaded(object? _) => onBundleLoaded(EquipSpots.Back);

    /// <summary>Dresses the figure once every part has been loaded or has failed.</summary>
    public void onBundleLoaded(EquipSpots spot)
    {
        if (CC == null || character == null) return;
        // A pet that comes later does not change the figure.
        if (allLoaded() && !(spot == EquipSpots.Pet && !isLoading)) DressInTurn(CC);
        Transform.Parent?.Object.GetAbove<ZOffset>(true)?.setYZOrder();
    }

    /// <summary>
    /// Spreads figures over several frames: many may have waited for the same archive, and would hold up one frame together.
    /// </summary>
    void DressInTurn(CustomizableCharacter figure)
    {
        int frame = Host.Current.Clock.Frame;
        if (dressing.Frame != frame) dressing = (frame, default);
        // The budget is checked before dressing, not during it. If two figures take 3 ms each, the
        // second still starts at 3 ms, and a third waits at 6 ms. One figure thus gets through in
        // each frame however long it takes, and the main player's does not wait.
        if (dressing.Spent.TotalMilliseconds < DressingTime || character!.isMainPlayer)
        {
            long start = Stopwatch.GetTimestamp();
            Dress(figure);
            dressing.Spent += Stopwatch.GetElapsedTime(start);
            return;
        }
        // One callback in the queue is enough, however many parts report meanwhile. It tests
        // everything again, since the avatar may be gone or a new part loading by then.
        if (waitsForTurn) return;
        waitsForTurn = true;
        Host.Current.Post(() =>
        {
            waitsForTurn = false;
            if (this.IsAlive() && CC != null && character != null && allLoaded()) DressInTurn(CC);
        });
    }

    void Dress(CustomizableCharacter figure)
    {
        character!.setActive(true);
        // Without armour the other parts are left off; if a fallback outfit loads, its report
        // leads here again. The later steps each run in Try, so that a broken helmet does not cost
        // the figure its weapon or cape.
        if (!WearArmor(figure)) return;
        Try(() => figure.setupHelm(equipLoaders[EquipSpots.Head].GetLoadedAsset("HelmGO")));
        if (equipLoaders.TryGetValue(EquipSpots.Weapon, out var weapons) && character.Weapon is { } weapon) Try(() =>
        {
            var back = weapon.ItemType is iType.Dagger or iType.Gauntlet ? weapons.GetLoadedAsset("Back_" + weapon.PrefabName) : null;
            figure.LoadWeapon(weapon.ItemType, weapons.GetLoadedAsset(weapon.PrefabName), back);
        });
        if (equipLoaders.TryGetValue(EquipSpots.Back, out var cape)) Try(() => figure.setupBack(cape.GetLoadedAsset("CapeGO")));
        figure.SetEyeColors();
    }

    /// <summary>
    /// No figure is shown without an armour: if one is unusable, the next outfit is loaded, which reports when it is done.
    /// </summary>
    bool WearArmor(CustomizableCharacter figure)
    {
        var loader = (ArmorLoader)equipLoaders[EquipSpots.Armor];
        string name = "ArmorBones_" + character!.GetGenderString();
        try
        {
            // Set before the slots are loaded, so that ArmorIsOn finds it even if it is called
            // during that load.
            isNewFigure = true;
            figure.LoadArmorSlots(loader.GetLoadedAsset(name)
                ?? throw new KeyNotFoundException($"there is no {name} for {character.Name}"));
            setUpCC();
            return hasArmor = true;
        }
        catch (Exception error)
        {
            Log.Error("Error setting up armor: " + error);
            // CCError passes the failure to the armour's loader, which can then turn to its
            // fallback. With none left, the figure is given up.
            if (loader.HasFallback) CCError(false);
            else HandleInitError("Error setting up armor: " + error.Message);
            return false;
        }
    }

    static void Try(Action step)
    {
        try { step(); }
        catch (Exception error) { Log.Error(error.ToString()); }
    }

    /// <summary>Shows the figure, each time after it has been dressed.</summary>
    void ShowChar()
    {
        if (CC == null || character == null) return;
        IsShown = true;
        character.Figure.Take(this);
        var body = Transform.Parent?.Object;
        if (body != null) body.Transform.Position = body.Transform.Position with { Z = 0 };
        CC.setActive(true);
        // A rebuilt figure has a new rig, so an existing animation control is bound to it instead
        // of adding a second one to eGO.
        if (character.animation.OrNull() is { } known) known.RebindRig();
        else if (character.eGO is { } own) character.Figure.Animate(own.Add<PlayerAnimationControl>());
        destroyFlame();
        SetZOffSetRenderers();
        ShowCape();
        retargetPet();
        character.RaiseLoaded();
        OnSetupComplete?.Invoke(null);
        if (character.eGO is not { } whole) return;
        var effects = ParticleDisablerOnMapSwitch.AttachTo(whole);
        if (character is Monster { inGame: true }) effects?.HoldUntilSettled();
    }

    public void ShowCape()
    {
        if (character != null) CC?.SetBoneVisibility("Bones/CapeBone", !character.isPlayer || IsCapeShown(character));
    }

    static bool IsRegistered(Entity it) => it is Player player && Entity.getPlayer(player.ID) == player;

    static bool IsCapeShown(Entity it)
    {
        if (!it.showCloak || it.isMainPlayer || it.isMainPlayerStandIn) return it.showCloak;
        return !(IsRegistered(it) && Entity.myPlayerData.IsOtherPlayerCapeHidden(it.Name)) && SettingsManager.ShowOtherCloaks;
    }

    public void setUpCC()
    {
        if (character == null || CC == null) return;
        CC.setupCC();
        // A Walk above the figure receives the scale as its base; without one it is set on the
        // avatar itself.
        if (Object.GetAbove<Walk>(true) is { } walk) walk.SetBaseScale(character.Scale);
        else Transform.Scale = character.Scale;
        if (CC.Object.Get<AnimationEvents>() is { } events && Transform.Parent != null) events.parentGameObject = Transform.Parent.Object;
    }

    public void SetZOffSetRenderers() => Transform.Parent?.Object.GetAbove<ZOffset>(true)?.SetSpriteRenderers();

    /// <summary>Recolours the armour. Parts that are still loading get the present colours anyway.</summary>
    public void RefreshArmorColors(Action? done)
    {
        if (CC == null) return;
        if (done != null) recolored.Add(done);
        // With armour on, the callbacks wait until ArmorIsOn reports the recoloured armour.
        // Without it there is nothing to wait for, so they are called at once.
        if (hasArmor && CC.Object.Find("ArmorData")?.Get<ItemSlots>() is { } worn) CC.setupArmor(worn);
        else TellRecolored();
    }

    void ArmorIsOn()
    {
        if (isNewFigure)
        {
            // Cleared before ShowChar, so that a later recolouring, which also ends here, does not
            // go through the whole showing again.
            isNewFigure = false;
            Try(ShowChar);
        }
        if (recolored.Count == 0) return;
        CC?.ApplyCapeColors();
        TellRecolored();
    }

    void TellRecolored()
    {
        // The list is copied and emptied first, because a callback may ask for another recolouring
        // and so add to it during the loop.
        var told = recolored.ToList();
        recolored.Clear();
        foreach (var done in told) Try(done);
    }

    public void ClearLoaders()
    {
        figureLoader?.Dispose();
        figureLoader = null;
        foreach (var loader in equipLoaders.Values) loader.Dispose();
        equipLoaders.Clear();
    }

    /// <summary>Reports a part that could not be put on.</summary>
    public void CCError(bool head)
    {
        if (equipLoaders.TryGetValue(head ? EquipSpots.Head : EquipSpots.Armor, out var loader)) loader.onLoadError("error during cc");
    }

    /// <summary>Hands the figure over to the caller; it is no longer destroyed with the avatar.</summary>
    public SceneObject? TakeFigure()
    {
        var figure = CC?.Object;
        // With CC empty, OnDestroyed leaves the figure alone, and parts that report later no
        // longer dress it.
        CC = null;
        return figure;
    }

    /// <summary>The figure cannot be built; the player gets a message if it is his own.</summary>
    public void HandleInitError(string message)
    {
        Log.Error($"{character?.Name} cannot be shown: {message}");
        if (character != null && character == Entity.mainPlayer)
        {
            // The chat line names the character but not the cause, which goes to the log and to
            // OnLoadError.
            string name = PlayerNames.Plain(character.Name);
            ChatLines.Add($"<b><color=red> Error Loading Character:</b></color><color=white><i> {name}</i></color>");
        }
        OnLoadError?.Invoke(message);
        destroyFlame();
    }

    protected override void OnDestroyed()
    {
        // The character may outlive this avatar, and its event would otherwise keep the handler.
        if (character != null) character.OnGameObjectLoaded.Remove(ButtonFlip);
        ClearLoaders();
        CC?.Object.Destroy();
        CC = null;
    }
}
