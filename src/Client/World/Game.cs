using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Graphics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Settings;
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
    [PerVisit] public static List<string>? PlayerTitles;
    /// <summary>The open dialog popup; it sets this itself.</summary>
    [PerVisit] public static Component? currentApop;
    /// <summary>Whether it is open, even if it is hidden, or a cutscene runs.</summary>
    public static bool IsTalking => currentApop.IsAlive() || IsCutsceneRunning;
    public static readonly Random seed = new();
    /// <summary>The scale of distances between entities.</summary>
    public const float EntityScaleFactor = Entity.ScaleFactor;
    static Game() => Visit.AtEnd(static () =>
    {
        if (DataManager.Instance is { } data) (data.MainLogin, data.Token) = (null, "");
    });

    public static readonly string[] CustomEmoteActionNames =
    [
        "CustomEmote1", "CustomEmote2", "CustomEmote3", "CustomEmote4", "CustomEmote5"
    ];

    /// <summary>The scale of the present cell and of its entities.</summary>
    public float mapCellScale = 1, mapEntityScale = 1;

    /// <summary>Whether the player can use the map.</summary>
    public bool canInteractWithMap => !GameHold.Has(Held.Keys);

    public Signal RefreshQuests { get; } = new();
    public Signal<(int Quest, int Objective)> questObjectiveDropped { get; } = new();

    bool disconnectNextFrame;
    string? refusal;
    float pendingUnloadAt = -1, pendingUnloadFirstRequestAt = -1;

    public SceneObject? EntitiesContainer { get; private set; }

    public static string BaseURL => Main.BaseURL;
    public static bool IsStaffServer => StaffServerNames.Exists(name => name.Equals(serverName.Trim(), StringComparison.OrdinalIgnoreCase));
    public static bool IsLiveClient => Main.Instance is { Environment: BuildEnvironment.LIVE };

    protected override void OnStart() => Timer.Main = Object.Add<Timer>();

    protected override void OnEnabled()
    {
        HUDManager.instance?.Init();
        // Until the player is known, the HUD contains the examples of its templates, which a refused sign-in would show.
        this.Hold(Held.Hud);
        Hear(Visit.Began, () =>
        {
            this.Hold(Held.Nothing);
            Run(TellOfSilence());
        });
        EntitiesContainer = getEntityContainer();
        if (requestLogin == null) throw new InvalidOperationException("Game Error: User is Not Logged in!");
        Hear(Tellum.Disconnected, onServerDisconnected);
        Hear(Host.Current.Quitting, Landing.Leave);
        Hear(ResponseLogin.loginError, OnRefused);
        Hear(GameHold.Changed, MakeRoom);
        Hear(ResponseGetPlayerTitles.OnTitlesReceived, static titles => PlayerTitles = titles);
        Hear(Entity.Vanishing, it =>
        {
            if (it.eGO.IsAlive()) RequestAssetCleanup();
        });
        Tellum.Instance?.sendRequest(requestLogin);
        Run(TellOfSilence());
    }

    /// <summary>A server may take the connection and then say nothing.</summary>
    static IEnumerator<Wait> TellOfSilence()
    {
        string last = UILoader.LoadingProgressMsg;
        yield return Wait.Seconds(Area.LongestWait);
        if (UILoader.LoadingProgressMsg == last && Area.currentArea == null)
            UILoader.LoadingProgressMsg = "The server has not answered yet.";
    }

    /// <summary>Hides what somebody holds of the world, and shows it again.</summary>
    void MakeRoom(Held changed)
    {
        if (changed.HasFlag(Held.Things)) HideFakeUILayer(GameHold.Has(Held.Things));
        if (changed.HasFlag(Held.People)) HideEntitiesLayer(GameHold.Has(Held.People));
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

    /// <summary>Goes to another map some time after a join has failed, unless the player is already changing maps.</summary>
    public void JoinPreviousMap(string map)
    {
        if (!disconnectNextFrame) Run(GoBack(map, Area.currentArea));
    }

    static IEnumerator<Wait> GoBack(string map, Area? failed)
    {
        yield return Wait.Seconds(3);
        // The server's answer may have come late and let the player in after all.
        if (Area.currentArea != failed || failed?.CurrentCell != null || PendingDisconnectReason != null) yield break;
        ChatLines.Add("<color=red>Error Loading map: Fallback to previous map.</color>");
        Area.SendTransfer(map, "", RespawnBind.DefaultFrame, RespawnBind.DefaultPad);
        yield return Wait.Seconds(Area.LongestWait);
        if (PendingDisconnectReason == null && failed?.CurrentCell == null) failed?.Fail($"nobody answered from {map}", true);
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
        Landing.Update(canInteractWithMap);
        AsyncManager.Update();
        if (pendingUnloadAt <= 0 || Clock.Unscaled < pendingUnloadAt) return;
        (pendingUnloadAt, pendingUnloadFirstRequestAt) = (-1, -1);
        GC.Collect(1, GCCollectionMode.Optimized, false);
        Log.Info("Unused assets unloaded");
    }

    protected override void OnLateUpdate() => InputManager.LateUpdate();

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

    void onServerDisconnected(string reason) => HandleDisconnect(refusal ?? reason, false);

    /// <summary>Servers often close the connection right after a refusal, and the client may notice that first.</summary>
    void OnRefused(string why)
    {
        refusal = why;
        if (PendingDisconnectReason != null) HandleDisconnect(why, true);
    }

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
        UIMessageBox.ShowError(PendingDisconnectReason, "Disconnected");
        PendingDisconnectReason = null;
    }

    protected override void OnDisabled()
    {
        CleanUp.Raise();
        Visit.End();
        Tellum.Instance?.Disconnect();
    }

    /// <summary>Switches developer mode, for staff.</summary>
    public static void ToggleDevMode(bool showAll) =>
        DevMode.Switch(showAll && Entity.mainPlayer is { } player && player.hasAccess(Access.Staff));

    static void HideLayers(Camera? camera, uint layers, bool hide)
    {
        if (camera != null) camera.Mask = hide ? camera.Mask & ~layers : camera.Mask | layers;
    }

    public static void HideDefaultLayer(bool hide) => HideLayers(Camera.Main, 1, hide);
    public static void HideFakeUILayer(bool hide) => HideLayers(Camera.Main, 1u << 23, hide);
    public static void HideCutsceneLayer(bool hide) => HideLayers(Camera.Main, 1u << 22, hide);

    /// <summary>Hides all entities, whose parts lie on many layers, and what else belongs to theirs.</summary>
    public static void HideEntitiesLayer(bool hide)
    {
        HideLayers(Camera.Main, 1u << 9 | 1u << 26 | 1u << 27, hide);
        if (Instance?.EntitiesContainer.OrNull() is { } all) all.IsHidden = hide;
    }

    public static void HideUILayer(bool hide) => HideLayers(HUDManager.instance?.UICamera, 1u << 5, hide);

    public void questObjective(int questID, int objID) => questObjectiveDropped.Raise((questID, objID));

    /// <summary>Closes all windows, dialogs too.</summary>
    public static void CloseAllUIAndApopWindows() => GameWindows.CloseAll();

    public static void ShowError(Exception e)
    {
        UIMessageBox.Show("Problem!", e.Message, "SFX_Error");
    }

    public static bool checkParams(IReadOnlyList<string> parameters, Func<string, bool>? check, int length) =>
        parameters.Count >= length && (check == null || parameters.All(check));

    /// <summary>One to nine digits and nothing else.</summary>
    public static bool isInt(string? s) => Util.IsInt(s);
}
