using Everglow.Assets;
using Everglow.Engine.Animation;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>The figure of monsters and objects: one template of an archive.</summary>
public sealed class prefabAvatar : Avatar
{
    readonly Dictionary<string, Template?> effects = [];
    AssetBundleLoader? Loader;
    Template? figure;

    /// <summary>Raised after any of them has made its template.</summary>
    [field: PerVisit] public static Signal prefabComplete { get; } = new();

    [CodeOnly] public SceneObject? eGO { get; private set; }

    public override AnimationEvents? getAnimationEvents() => eGO?.GetBelow<AnimationEvents>(true);
    public override Animator? getAnimator() => eGO?.GetBelow<Animator>(true);

    protected override void OnEnabled() => (Transform.Scale, Transform.Position) = (System.Numerics.Vector3.One, new(0, 2, 0));

    public override async void Init()
    {
        activateFlame();
        var loader = Loader = new(character?.Bundle);
        if (await loader.LoadAsync()) onPrefabReady(loader);
        else if (loader.isError) OnError(loader.Error!);
    }

    /// <summary>An effect of its own: a part of the figure, or what its archive has beside the figure.</summary>
    public Template? Effect(string name)
    {
        if (figure == null) return null;
        if (!effects.TryGetValue(name, out var known)) effects[name] = known = figure.Part(name) ?? Loader?.getGameObject(name);
        return known;
    }

    /// <summary>Called for every failure, so that the loading flame does not burn for ever.</summary>
    void OnError(string message)
    {
        Log.Error(message);
        CancelLoad();
        destroyFlame();
        OnLoadError?.Invoke(message);
        // The next time that it appears it is loaded again.
        if (character is { inGame: true }) character.DestroyAsset();
    }

    void onPrefabReady(AssetBundleLoader loader)
    {
        if (character == null || character.inGame && !IsWanted(character))
        {
            CancelLoad();
            character?.DestroyAsset();
            return;
        }
        try
        {
            figure = loader.getGameObject(character.Linkage) ?? throw new InvalidOperationException("the archive has no such template");
            eGO = figure.Instantiate(Transform);
            prefabComplete.Raise();
            OnSetupComplete?.Invoke(eGO);
            character.RaiseLoaded();
        }
        catch (Exception error)
        {
            Log.Error("Error Loading : " + character.Linkage);
            OnError(error.ToString());
        }
    }

    /// <summary>Whether it is still in the player's cell.</summary>
    static bool IsWanted(Entity it) => it.isMainPlayer || it.inSameFrame() && Entity.Nearby(it.TargetString) == it;

    /// <summary>Puts the loaded figure into the world.</summary>
    public void spawnEntity()
    {
        if (eGO == null || character == null) return;
        eGO.Transform.SetParent(Landmarks.Entities.Transform);
        var rig = eGO.GetBelow<Animator>()?.Object ?? eGO;
        if (rig.Get<AnimationEvents>() == null) rig.Add<AnimationEvents>();
        eGO.Name = character.TargetString;
        character.setGameObject(eGO);
        Transform.SetParent(eGO.Transform);
        if (eGO.Get<ZOffset>() is { } depth) depth.yModifier = 500;
        var target = eGO.Add<Targetable>();
        if (character.reactionType == Entity.ReactionType.NonInteractive) eGO.Add<NonInteractiveEntity>();
        character.OnGameObjectLoaded.Add(ButtonFlip);
        if (eGO.Get<ButtonAttach>() == null)
        {
            var buttons = eGO.Add<ButtonAttach>();
            if (eGO.Find("Apop") == null)
            {
                var anchor = new SceneObject("Apop", eGO.Transform);
                // At the same height above the name as for players.
                float height = eGO.Find("NameAttach") is { } name ? name.Transform.Position.Y + 0.75f
                    : eGO.GetBelow<Collider>() is { } body ? body.Bounds.Height + 3 : 10;
                anchor.Transform.Position = new(0, height, 0);
                target.buttonParent = anchor;
            }
            buttons.GetButtonParent();
        }
        OffersButtons.Raise((character, eGO.Get<ButtonAttach>()!));
        ParticleDisablerOnMapSwitch.AttachTo(eGO);
        character.Spawn();
        if (!character.isMainPlayer) destroyFlame();
        character.ChangeDirection();
    }

    /// <summary>Releases the archive, which it holds for the effects in it.</summary>
    public void CancelLoad()
    {
        Loader?.Dispose();
        Loader = null;
    }

    protected override void OnDestroyed() => CancelLoad();
}
