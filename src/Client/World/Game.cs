using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Story;
using Everglow.Ui;
using Timer = Everglow.Core.Timer;

namespace Everglow.World;

/// <summary>The visit to the world: begins when the state "Game" is entered, and cleans up when it is left.</summary>
[RunOrder(-200)]
public sealed class Game : Singleton<Game>
{
    const float OrphanCleanupDebounceSeconds = 2, OrphanCleanupMaxDeferralSeconds = 5;

    public static string ReleaseName = "Fenmarch Everglow";
    public static string Lang = "en";
    public static string? PendingDisconnectReason;
    [PerVisit] public static RequestLogin? requestLogin;
    public static Timer? mainTimer => Timer.Main;
    [PerVisit] public static string serverName = "";
    public static readonly List<string> StaffServerNames = ["Dev", "Dev Local Everglow"];
    [field: PerVisit] public static Signal CleanUp { get; } = new();
    /// <summary>While a cutscene runs, only its own sounds play.</summary>
    public static bool IsCutsceneRunning { get => AudioManager.IsCutsceneRunning; set => AudioManager.IsCutsceneRunning = value; }
    [PerVisit] public static ResponseDefaultClasses? defaultClasses;
    [PerVisit] public static List<string>? PlayerTitles;
    /// <summary>The open dialog popup.</summary>
    [PerVisit] public static Apop? currentApop;
    /// <summary>Whether it is open, even if it is hidden.</summary>
    public static bool IsTalking => currentApop.IsAlive();
    public static readonly Random seed = new();
    /// <summary>The scale of distances between entities.</summary>
    public const float EntityScaleFactor = Entity.ScaleFactor;
    static Game() => Visit.AtEnd(static () =>
    {
        if (DataManager.Instance is { } data) (data.MainLogin, data.Token) = (null, "");
    });

    public static readonly string[] CustomEmoteActionNames = ["CustomEmote1", "CustomEmote2", "CustomEmote3", "CustomEmote4", "CustomEmote5"];

    /// <summary>The scale of the present cell and of its entities.</summary>
    public float mapCellScale = 1, mapEntityScale = 1;

    /// <summary>Whether an open window covers the target's panel.</summary>
    public bool windowIsOpen
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            showTarget(!value);
        }
    }

    /// <summary>Whether the player can use the map; cutscenes and editors switch it off.</summary>
    public bool canInteractWithMap = true;

    public Signal RefreshQuests { get; } = new();
    public Signal<(int Quest, int Objective)> questObjectiveDropped { get; } = new();

    bool disconnectNextFrame;
    float pendingUnloadAt = -1, pendingUnloadFirstRequestAt = -1;

    public SceneObject? hudGO { get; private set; }
    public UIPlayerPanel? playerInfoPanel { get; private set; }
    public UIPlayerPanel? targetInfoPanel { get; private set; }
    public SceneObject? EntitiesContainer { get; private set; }
    readonly List<SceneObject> hiddenApopIcons = [];
    SceneObject? hiddenArrows;
    bool chatSpawned;

    public static string BaseURL => Main.BaseURL;
    public static bool IsStaffServer => StaffServerNames.Exists(name => name.Equals(serverName.Trim(), StringComparison.OrdinalIgnoreCase));
    public static bool IsLiveClient => Main.Instance is { Environment: BuildEnvironment.LIVE };

    protected override void OnStart() => Timer.Main = Object.Add<Timer>();

    protected override void OnEnabled()
    {
        HUDManager.instance?.Init();
        hudGO = Landmarks.HudCanvas;
        playerInfoPanel = hudGO?.Find("SafeArea/PlayerPanel")?.Get<UIPlayerPanel>();
        targetInfoPanel = hudGO?.Find("SafeArea/TargetPanel")?.Get<UIPlayerPanel>();
        EntitiesContainer = getEntityContainer();
        Hear(Area.MoveToArea, LoadArea);
        if (requestLogin == null) throw new InvalidOperationException("Game Error: User is Not Logged in!");
        Hear(Tellum.Disconnected, onServerDisconnected);
        Hear(Targetable.TargetAdded, onTargetAdded);
        Hear(ResponseGetPlayerTitles.OnTitlesReceived, static titles => PlayerTitles = titles);
        Hear(Entity.Vanishing, it =>
        {
            if (it.eGO.IsAlive()) RequestAssetCleanup();
        });
        Hear(Entity.PlayerTargetSet, target =>
        {
            if (target == null) showTarget(false);
        });
        Tellum.Instance?.sendRequest(requestLogin);
    }

    /// <summary>The parent of all entities, at the scale that the cell gives them.</summary>
    public static SceneObject getEntityContainer() => Landmarks.Entities;

    /// <summary>Moves the parent of all entities out of the last cell.</summary>
    public void ResetEntityContainer()
    {
        if (!EntitiesContainer.IsAlive() || !Object.IsActiveInScene || disconnectNextFrame) return;
        var entities = EntitiesContainer.Transform;
        entities.SetParent(Transform, false);
        (entities.Position, entities.Scale) = (new(0, 0, -3), Vector3.One);
    }

    /// <summary>Removes all entities but the player, and all projectiles and effects.</summary>
    public void KillEntities()
    {
        showTarget(false);
        foreach (var entity in Area.currentArea?.allEntities.ToList() ?? [])
            if (!entity.isMainPlayer) entity.DestroyGameObject();
        foreach (var child in EntitiesContainer.OrNull()?.Transform.Children ?? [])
            if (child.Object.Get<prefabAvatar>() != null) child.Object.Destroy();
    }

    /// <summary>Creates the scene object of an entity anew.</summary>
    public void createPlayerGO(Entity it)
    {
        it.DestroyGameObject();
        it.init();
        (it as Player)?.AcquireClassBundle();
    }

    /// <summary>The chat is created together with the first map.</summary>
    void LoadArea(ResponseAreaJoin data)
    {
        if (chatSpawned || hudGO == null) return;
        bool isMobile = HUDManager.instance is { isMobile: true };
        if (Templates.Make(isMobile ? "UI/UIChatMobile" : "UI/UIChat", hudGO.Transform) is not { } chat) return;
        (chatSpawned, chat.Name) = (true, "UIChat(clone)");
        if (isMobile || hudGO.Find("SafeArea/Names")?.Transform is not { Parent: { } area } names) return;
        chat.Transform.SetParent(area, false);
        chat.Transform.Index = names.Index + 1;
    }

    /// <summary>Goes to another map some time after a join has failed, unless the player is already changing maps.</summary>
    public void JoinPreviousMap(string map)
    {
        if (!disconnectNextFrame) Run(GoBack(map, Area.currentArea));
    }

    static IEnumerator<Wait> GoBack(string map, Area? failed)
    {
        yield return Wait.Seconds(3);
        if (Area.currentArea != failed || PendingDisconnectReason != null) yield break;
        ChatLines.Add("<color=red>Error Loading map: Fallback to previous map.</color>");
        Area.SendTransfer(map, "", RespawnBind.DefaultFrame, RespawnBind.DefaultPad);
    }

    /// <summary>Shows or hides the map's arrows and the icons over NPCs.</summary>
    public void SetWorldPromptsVisible(bool visible)
    {
        if (visible)
        {
            if (hiddenArrows.IsAlive()) hiddenArrows.IsActive = true;
            hiddenArrows = null;
        }
        else if (Scenes.Find("Arrows") is { } arrows) (hiddenArrows, arrows.IsActive) = (arrows, false);
        SetApopIconsVisible(visible);
    }

    public void SetApopIconsVisible(bool visible)
    {
        if (visible)
        {
            foreach (var icon in hiddenApopIcons)
                if (icon.IsAlive()) icon.IsActive = true;
            hiddenApopIcons.Clear();
            return;
        }
        var marks = new List<NPCButton>();
        EntitiesContainer?.GetAllBelow(marks);
        foreach (var mark in marks)
        {
            mark.Object.IsActive = false;
            hiddenApopIcons.Add(mark.Object);
        }
    }

    public void SetEntitiesVisible(bool visible)
    {
        var looks = new List<Renderer>();
        EntitiesContainer?.GetAllBelow(looks, true);
        foreach (var look in looks) look.Enabled = visible;
    }

    protected override void OnUpdate()
    {
        if (disconnectNextFrame) Run(Leave());
        InputManager.Update();
        DeviceThermalWatch.Tick();
        AsyncManager.Update();
        if (pendingUnloadAt <= 0 || Clock.Unscaled < pendingUnloadAt) return;
        (pendingUnloadAt, pendingUnloadFirstRequestAt) = (-1, -1);
        GC.Collect(1, GCCollectionMode.Optimized, false);
        Log.Info("Unused assets unloaded");
    }

    /// <summary>Schedules the release of unused assets; several requests in a row cause only one.</summary>
    public void RequestAssetCleanup()
    {
        float now = Clock.Unscaled;
        if (pendingUnloadFirstRequestAt < 0) pendingUnloadFirstRequestAt = now;
        pendingUnloadAt = MathF.Min(now + OrphanCleanupDebounceSeconds, pendingUnloadFirstRequestAt + OrphanCleanupMaxDeferralSeconds);
    }

    /// <summary>Goes back to the login screen in a new scene.</summary>
    [Bindable]
    public void Logout()
    {
        disconnectNextFrame = true;
        // Staff may have changed the speed of time.
        Clock.Scale = 1;
        Curtain.Draw(Curtain.Slow);
        Scenes.Find("UIChat(clone)")?.Destroy();
        Entity.clearEntities();
        SceneInitializer.ResetGame();
    }

    IEnumerator<Wait> Leave()
    {
        disconnectNextFrame = false;
        yield return Wait.Seconds(0.3f);
        StateManager.ChangeState("Login");
    }

    [ChatCommand("logout")] static void HandleLogout() => Instance?.Logout();

    [ChatCommand("lang")]
    static void HandleLang(string code)
    {
        Lang = code.ToLowerInvariant();
        ChatLines.Notice("Set Game Language to " + Lang);
    }

    /// <summary>Logs out, signs in again and shows the server list.</summary>
    [Bindable]
    public void ChangeServer()
    {
        Run(ChangeServerLoader());
        HUDManager.autoLog = true;
        SessionState.JumpsToServers = true;
        Logout();
    }

    public static IEnumerator<Wait> ChangeServerLoader()
    {
        UILoader.LoadingProgressMsg = "Loading server list";
        UIManager.ChangeState("Loader");
        yield return Wait.Seconds(10);
    }

    void onServerDisconnected(string reason) => HandleDisconnect(reason, false);

    /// <summary>Keeps the first reason, or an authoritative one, to show it on the login screen.</summary>
    public static void HandleDisconnect(string reason, bool authoritative)
    {
        bool wasPending = PendingDisconnectReason != null;
        if (wasPending && !authoritative) return;
        PendingDisconnectReason = reason;
        if (wasPending) return;
        if (Instance is { } game) game.Logout();
        else TryShowDisconnectPopup();
    }

    public static void TryShowDisconnectPopup()
    {
        if (PendingDisconnectReason == null || UIManager.Instance == null) return;
        (UIMessageBox.Title, UIMessageBox.Sound, UIMessageBox.Message) = ("Disconnected", "SFX_Error", PendingDisconnectReason);
        PendingDisconnectReason = null;
        UIManager.ChangeState("MessageOverlay");
    }

    protected override void OnDisabled()
    {
        CleanUp.Raise();
        Visit.End();
        Tellum.Instance?.Disconnect();
    }

    /// <summary>Switches developer mode, for staff.</summary>
    public static void ToggleDevMode(bool showAll) => DevMode.Switch(showAll && Entity.mainPlayer is { } player && player.hasAccess(30));

    void onTargetAdded(Targetable it) => it.targetClicked.Add(onTargetClicked);

    void onTargetClicked(Entity entity)
    {
        targetInfoPanel?.SetPlayerInfo(entity);
        showTarget(true);
    }

    /// <summary>Shows the panel of the player's target, or hides it.</summary>
    public void showTarget(bool show)
    {
        var chosen = show && !windowIsOpen ? Entity.mainPlayer?.target : null;
        targetInfoPanel.OrNull()?.Object.Get<UIMovementTransform>()?.MakeMoveIndex(chosen == null ? 0 : 1);
        if (chosen is { isHostile: true } && !LastUsedInputDevice.IsGamepad) UISkillSlots.Show(true);
    }

    static void HideLayers(Camera? camera, uint layers, bool hide)
    {
        if (camera != null) camera.Mask = hide ? camera.Mask & ~layers : camera.Mask | layers;
    }

    public static void HideDefaultLayer(bool hide) => HideLayers(Camera.Main, 1, hide);
    public static void HideFakeUILayer(bool hide) => HideLayers(Camera.Main, 1u << 23, hide);
    public static void HideCutsceneLayer(bool hide) => HideLayers(Camera.Main, 1u << 22, hide);
    public static void HideEntitiesLayer(bool hide) => HideLayers(Camera.Main, 1u << 9 | 1u << 26 | 1u << 27, hide);
    public static void HideUILayer(bool hide) => HideLayers(HUDManager.instance?.UICamera, 1u << 5, hide);

    public void questObjective(int questID, int objID) => questObjectiveDropped.Raise((questID, objID));

    public static void ShowError(Exception e)
    {
        (UIMessageBox.Title, UIMessageBox.Sound, UIMessageBox.Message) = ("Problem!", "SFX_Error", e.Message);
        UIManager.ChangeState("Message");
    }

    public static bool checkParams(IReadOnlyList<string> parameters, Func<string, bool>? check, int length) =>
        parameters.Count >= length && (check == null || parameters.All(check));

    /// <summary>One to nine digits and nothing else.</summary>
    public static bool isInt(string? s) => Util.IsInt(s);
}
