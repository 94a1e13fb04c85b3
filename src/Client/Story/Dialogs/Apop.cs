using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>The dialog popup (apop) of an NPC: the NPC, and beside him a row of panels with texts and answers.</summary>
/// <remarks>It is hidden while windows cover it.</remarks>
public sealed partial class Apop : Component, IDialogPart
{
    const int InFront = 9999;

    /// <summary>The place for the speaker's head.</summary>
    public SceneObject? NPCHolder;
    /// <summary>The row of panels.</summary>
    public UiRect? WindowBand;
    public UIApopImageGetter? BGImage;
    /// <summary>Everything that covers the game, the speaker too; hidden if the game goes on during the talk.</summary>
    public SceneObject[] covers = [];
    /// <summary>What is no part of the interface, and has to be hidden by itself.</summary>
    public SceneObject[] worldly = [];
    /// <summary>Lets keys and controllers choose an answer.</summary>
    public UIScreenKeys? keys;

    readonly HashSet<VynWindow> windowsCoveringMe = [];
    NPCLoader? npcloader;
    /// <summary>The speaker's figure, once it has loaded.</summary>
    SceneObject? drawn;
    int IDNPC = -1;
    bool isHidden;

    [CodeOnly] public ApopData? apopData { get; private set; }
    [CodeOnly] public Monster? CurrentNPC { get; private set; }

    /// <summary>Whether the game stands still for this talk.</summary>
    bool guardRails;

    protected override void OnEnabled()
    {
        Game.currentApop = this;
        this.OnCancel(GameWindows.Leave);
        Hear(Entity.DeathStarted, static dead =>
        {
            if (dead.isMainPlayer) GameWindows.LeavePlace();
        });
        if (apopData != null) Freeze(apopData.freezeClient == 1);
    }

    protected override void OnDisabled()
    {
        // First, because others ask whether there is a talk when they come back.
        if (Game.currentApop == this) Game.currentApop = null;
        Freeze(false);
    }

    protected override void OnDestroyed() => npcloader?.Dispose();

    /// <summary>Stops the game for the talk, or lets it go on.</summary>
    void Freeze(bool on)
    {
        // Whatever closes the dialog, the game comes back smoothly.
        if (guardRails && !on && !Curtain.IsDrawn) Curtain.Draw(blends: true);
        foreach (var cover in covers) cover.IsActive = on;
        if (guardRails == on) return;
        guardRails = on;
        this.Hold(on ? Held.Screen | Held.Things : Held.Nothing);
        if (on && Entity.mainPlayer is { target: not null } player) player.target = null;
    }

    /// <summary>Shows a dialog, also in place of the one that is shown.</summary>
    public void InitData(ApopData data, Monster? npc)
    {
        (apopData, CurrentNPC) = (data, npc ?? CurrentNPC);
        Freeze(data.freezeClient == 1);
        DrawSpeaker(data.Speaker);
        CloseAllApopPanels();
        if (BGImage != null) BGImage.GetImage(data.bgImage, data.bgImageScale);
        UIQuestDetail.KillApopOnClose = false;
        OpenFirstPanels(data);
        foreach (var panel in Panels())
            if (!panel.IsClosed) panel.AutoButton();
        // Such an answer may have ended the talk, or led to another dialog.
        if (!this.IsAlive() || apopData != data) return;
        if (CurrentNPC == null || data.PriorityQuest(CurrentNPC.ID) is not { } first) return;
        UIQuests.ShowQuestUI([first.Quest.QuestID], CurrentNPC);
        if (first.IsAll && !first.Quest.IsReadyForTurnin()) UIQuestDetail.KillApopOnClose = true;
    }

    /// <summary>Opens the first panel of each column that has something to say.</summary>
    void OpenFirstPanels(ApopData data)
    {
        var taken = new HashSet<int>();
        foreach (int pid in data.startingPanels ?? [])
            if (data.panels?.Find(panel => panel.PID == pid) is not { } panel)
                Log.Warning($"Apop.SpawnPanel: no panel with PID {pid} in this apop's data.");
            else if (!taken.Contains(panel.panelPosition) && OpenPanel(panel, -taken.Count - 1) != null) taken.Add(panel.panelPosition);
    }

    [Bindable]
    public void Reset()
    {
        if (apopData != null) InitData(apopData, CurrentNPC);
    }

    /// <summary>Opens a panel of the dialog; it takes the place of the one in its column.</summary>
    public void SpawnPanel(int pid)
    {
        if (apopData?.panels?.FindLast(panel => panel.PID == pid) is { } panel) OpenPanel(panel, ++opened)?.AutoButton();
        else Log.Warning($"UIApopButtonList: no panel with PID {pid} in this apop's data.");
    }

    /// <returns>Null if it has nothing to say now.</returns>
    UIApopListManager? OpenPanel(ApopPanelData panel, int rank)
    {
        if (Templates.Make("UI/UIApopList", WindowBand)?.Get<UIApopListManager>() is not { } made || !made.Fill(this, panel)) return null;
        made.Rank = rank;
        int place = 0;
        foreach (var other in Panels())
            if (other == made) continue;
            else if (other.panelPosition == made.panelPosition) other.CloseThis();
            else if (other.panelPosition < made.panelPosition) place = other.Transform.Index + 1;
        made.Transform.Index = place;
        LeadTo(made);
        GameInput.Instance?.EnableUIMapForGamepad();
        return made;
    }

    /// <summary>Closes one of several panels, and leads keys and controllers back to the others.</summary>
    internal void Close(UIApopListManager panel)
    {
        panel.CloseThis();
        if (Panels() is [.., var last]) LeadTo(last);
    }

    void LeadTo(UIApopListManager panel)
    {
        if (panel.FirstButton is { } answer) keys.OrNull()?.Object.Get<UIDefaultButton>()?.Begin(answer);
    }

    /// <summary>The open panels, from left to right, also while the page of a quest hides them.</summary>
    internal List<UIApopListManager> Panels()
    {
        var open = new List<UIApopListManager>();
        if (WindowBand.IsAlive()) WindowBand.Object.GetAllBelow(open, true);
        open.RemoveAll(static panel => panel.IsClosed);
        return open;
    }

    bool ShowsPanels()
    {
        for (int i = 0; i < WindowBand?.Children.Count; i++)
            if (WindowBand.Children[i].Object.IsActive) return true;
        return false;
    }

    void DrawSpeaker(ApopActorData? actor)
    {
        if (NPCHolder == null) return;
        if (actor != null && actor.npcid == IDNPC)
        {
            if (drawn.IsAlive()) Place(drawn, actor);
            return;
        }
        Util.DestroyChildren(NPCHolder.Transform);
        npcloader?.Dispose();
        (npcloader, IDNPC) = (null, actor?.npcid ?? -1);
        drawn = null;
        if (actor == null) return;
        npcloader = new();
        npcloader.OnAssetLoaded += OnActorSpawnready;
        npcloader.LoadFailed += why => Log.Warning($"{actor.name} is not seen in the dialog: {why}");
        npcloader.LoadNPCByID(actor.npcid);
    }

    void OnActorSpawnready(SceneObject? asset)
    {
        // The same person may speak in another dialog by now.
        if (asset == null || !NPCHolder.IsAlive() || apopData?.Speaker is not { } actor) return;
        var group = asset.Get<SortingGroup>() ?? asset.Add<SortingGroup>();
        (group.Enabled, group.SortingLayer, group.Order) = (true, "UI", InFront);
        Util.SetLayerRecursively(asset, Layers.Find("UI"));
        asset.Transform.SetParent(NPCHolder.Transform, false);
        drawn = asset;
        Place(asset, actor);
    }

    /// <summary>Whoever is larger than others stands on the same ground.</summary>
    void Place(SceneObject figure, ApopActorData actor)
    {
        var place = figure.Transform;
        (place.Position, place.Scale) = (default, Vector3.One);
        if (figure.Find("CameraFocus") is { } face) place.WorldPosition += NPCHolder!.Transform.WorldPosition - face.Transform.WorldPosition;
        place.Position += new Vector3(actor.xOffset, actor.yOffset, 0);
        if (actor.scale > 0) place.Scale = new(actor.scale);
    }

    public void SuspendForWindow(VynWindow? window)
    {
        if (window == null) return;
        windowsCoveringMe.Add(window);
        SetApopHidden(true);
    }

    public void ReleaseWindow(VynWindow? window)
    {
        if (window != null) windowsCoveringMe.Remove(window);
        ShowWhenFree();
    }

    protected override void OnUpdate()
    {
        if (keys == null || GameInput.Instance is not { } input) return;
        // If the game goes on during the talk, its keys and the stick are for walking until a controller has chosen the dialog.
        bool hasKeys = !isHidden && ShowsPanels() && !InputManager.IsTextInputFocused && (guardRails || input.IsUIMapActive);
        if (keys.Enabled != hasKeys) keys.Enabled = hasKeys;
    }

    protected override void OnLateUpdate()
    {
        if (windowsCoveringMe.Count > 0) ShowWhenFree();
        ArrangePanels();
    }

    void ShowWhenFree()
    {
        windowsCoveringMe.RemoveWhere(static window => window is Component { IsRunning: false });
        if (windowsCoveringMe.Count == 0) SetApopHidden(false);
    }

    void SetApopHidden(bool hidden)
    {
        var group = Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();
        (group.Alpha, group.BlocksPointer, group.Interactable) = (hidden ? 0 : 1, !hidden, !hidden);
        isHidden = hidden;
        foreach (var thing in worldly) thing.IsActive = !hidden;
        if (hidden) return;
        foreach (var panel in Panels()) panel.Renew();
        var answers = new List<FreshAnswers>();
        Object.GetAllBelow(answers, true);
        foreach (var panel in answers) panel.Object.IsActive = true;
    }

    /// <summary>Makes room for a cutscene that begins; <see cref="ResumeAfterCutscene"/> continues the talk.</summary>
    public void SuspendForCutscene() => Object.IsActive = false;
    public void ResumeAfterCutscene()
    {
        Object.IsActive = true;
        ShowWhenFree();
    }
}
