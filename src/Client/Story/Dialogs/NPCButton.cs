using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>The speech bubble over an NPC, or a player, that has a dialog.</summary>
public sealed class NPCButton : Component, IProximityInteractable, IWorldPress
{
    const float interactCooldown = 0.5f, NameHeight = 0.55f, AboveName = 0.6f;
    /// <summary>The state of the NPC's quest for the player; the names are those of the icons.</summary>
    public enum QuestState { ChatBubble, Exclamation, QuestionMark, QuestionMarkGray, SagaStart }

    // The scale of the icon of a distant NPC, the distance for full scale, how much nearer another NPC
    // must be to take over, and the speed of the change.
    const float SizeAtRest = 0.6f, Near = 9, Lead = 0.6f, Growth = 9;

    [PerVisit] static float lastInteraction = -1;
    [PerVisit] static NPCButton? nearest;
    static int nearestIn = -1;

    public SceneObject? ApopGO;
    /// <summary>Its children are the icons.</summary>
    public StateMachine? stateMachine;
    /// <summary>Shown while a quest can be turned in here.</summary>
    public SceneObject? TurnInParticle;
    public SceneObject? highlightVisual;
    public SceneObject? inputActionIcon;
    /// <summary>Leads staff to the page where the dialog is written.</summary>
    public WebEditButton? WebButton;
    /// <summary>Takes the presses.</summary>
    public Collider? area;

    float grown;
    string icon = "";

    [CodeOnly] public int ApopID { get; private set; }
    [CodeOnly] public Monster? npc { get; private set; }
    Player? owner;

    public bool IsAvailable => ApopGO is { IsActiveInScene: true };
    /// <summary>
    /// The button's place, but no higher above the feet than the player's own point, so that a giant is not out of reach.
    /// </summary>
    public Vector3 InteractPoint
    {
        get
        {
            var place = Transform.WorldPosition;
            return GamepadNPCInteractor.Instance is { } interactor
                ? place with { Y = MathF.Min(place.Y, FeetY + interactor.selectionOriginYOffset) } : place;
        }
    }
    public float InteractRadius => 0;

    /// <summary>Puts one over an NPC that has a dialog.</summary>
    internal static void AddTo(Entity it, ButtonAttach place)
    {
        if (it is not Monster { apopID: > 0, inGame: true, reactionType: not Entity.ReactionType.NonInteractive } npc
            || place.ButtonInstance.IsAlive())
            return;
        if (Library.Load<Template>("Prefab/NPCButton") is not { } template) return;
        var button = template.Instantiate();
        button.Transform.Position = new(0, 9999, 0);
        button.Get<NPCButton>()?.Init(npc.apopID, npc);
        place.Attach(button);
    }

    /// <summary>Puts one over a player in the shape of an NPC that has a dialog.</summary>
    internal static void AddTo(Entity it, MonsterShape shape, SceneObject body)
    {
        if (it is not Player player || shape.ButtonApopID < 1 || Library.Load<Template>("Prefab/NPCButton") is not { } template) return;
        var place = body.Find("Apop") ?? body.Find("NameAttach") ?? body;
        template.Instantiate(place.Transform).Get<NPCButton>()?.InitForPlayer(shape.ButtonApopID, player, shape.ButtonIcon);
    }

    ApopData? Dialog => ApopData.GetApopData(ApopID);
    /// <summary>The kind of the NPC, by which quests name him.</summary>
    int NpcID => npc?.ID ?? 0;

    public void Init(int apopID, Monster owner)
    {
        (ApopID, npc) = (apopID, owner);
        LoadButton();
    }

    /// <summary>For a player in the shape of an NPC; he cannot start his own dialog with the interact key.</summary>
    /// <param name="icon">The name of one of the icons; others show the exclamation mark.</param>
    public void InitForPlayer(int apopID, Player speaker, string? icon)
    {
        (ApopID, owner, this.icon) = (apopID, speaker, icon ?? "");
        if (speaker.isMainPlayer) GamepadNPCInteractor.Active.Remove(this);
        if (Dialog == null) PendingRequests.Insist(new RequestGetApop(ApopID), () => this.IsAlive());
        LoadButton();
    }

    /// <summary>Appears while there is something to talk about, with the icon for the player's quests.</summary>
    public void LoadButton()
    {
        if (ApopID < 1) return;
        if (WebButton != null) WebButton.AddParam = $"?ID={ApopID}";
        bool isOpen = Dialog?.IsAvailable(NpcID) == true;
        if (ApopGO.IsAlive()) ApopGO.IsActive = isOpen;
        if (area.IsAlive()) area.Enabled = isOpen;
        if (isOpen) SetButtonState();
    }

    void SetButtonState()
    {
        var quests = Dialog?.GetAllQuests(NpcID) ?? [];
        var accepted = quests.FindAll(quest => quest.TurnInNPCID == NpcID && quest.IsAccepted);
        bool isReady = owner == null && accepted.Exists(static quest => quest.IsReadyForTurnin());
        if (TurnInParticle.IsAlive()) TurnInParticle.IsActive = isReady;
        var state = owner != null ? QuestState.Exclamation
            : isReady || PlayerQuestData.Mine.HasApopQuestObjective(ApopID) ? QuestState.QuestionMark
            : accepted.Count > 0 ? QuestState.QuestionMarkGray
            : quests.Exists(static quest => quest is { prevQuest: <= 0, IsMainStoryline: true } && IsNew(quest)) ? QuestState.SagaStart
            : quests.Exists(IsNew) ? QuestState.Exclamation
            : QuestState.ChatBubble;
        // Servers may name other icons than those for quests.
        bool hasOwnIcon = owner != null && icon != "" && stateMachine.OrNull()?.Object.Find(icon) != null;
        stateMachine.OrNull()?.Change(hasOwnIcon ? icon : state.ToString());
    }

    static bool IsNew(Quest quest) => !quest.IsAccepted && quest.isQuestAvailable();

    protected override void OnEnabled()
    {
        grown = 0;
        SetSelected(false);
        if (owner is not { isMainPlayer: true }) GamepadNPCInteractor.Active.Add(this);
        if (Game.Instance is { } game) Hear(game.RefreshQuests, LoadButton);
        Hear(ApopData.OnApopDataUpdated, LoadButton);
        Hear(Quests.OnQuestUpdated, LoadButton);
        Hear(Targetable.FriendPressedAgain, friend =>
        {
            if (friend == npc && IsAvailable) Interact();
        });
        LoadButton();
    }

    protected override void OnDisabled()
    {
        GamepadNPCInteractor.Active.Remove(this);
        SetSelected(false);
    }

    public void SetSelected(bool on)
    {
        if (highlightVisual.IsAlive()) highlightVisual.IsActive = on;
        if (inputActionIcon.IsAlive()) inputActionIcon.IsActive = on;
    }

    public void OnWorldPress(Vector2 world) => Interact();

    /// <summary>Starts the talk.</summary>
    public void Interact()
    {
        if (Game.Instance is not { canInteractWithMap: true } || Clock.Now - lastInteraction is >= 0 and < interactCooldown) return;
        lastInteraction = Clock.Now;
        if (Dialog == null || Apop.IsCoolingDown) return;
        GamepadNPCInteractor.PlayInteractSound(null);
        if (owner != null || GetPreApopDialogID() is not (> 0 and var film))
        {
            Talk();
            return;
        }
        // The server must know that a talk interrupts the fight.
        if (IsFighting) Tellum.Instance?.sendRequest(new RequestOpenApopQO(0, npc?.monMapID ?? 0));
        Cutscenes.Play(film, then: Talk);
    }

    static bool IsFighting => Entity.mainPlayer is { currentState: Entity.State.Combat };

    /// <summary>The cutscene before the talk: the end of a quest, what an objective asks for, or the beginning of a story.</summary>
    int GetPreApopDialogID()
    {
        var quests = Dialog?.GetAllQuests(NpcID) ?? [];
        if (quests.Find(quest =>
            quest.TurnInNPCID == NpcID && quest is { DialogID: > 0, IsAccepted: true } && quest.IsReadyForTurnin()) is { } done)
            return done.DialogID;
        if (PlayerQuestData.Mine.GetDialogForApopObjective(ApopID) is > 0 and var asked) return asked;
        return quests.Find(static quest => quest.SagaStartDialogID > 0 && IsNew(quest))?.SagaStartDialogID ?? 0;
    }

    void Talk()
    {
        if (!this.IsAlive() || Dialog is not { } dialog) return;
        // The server opens the dialogs of players, those that a quest asks for, and all during a fight.
        if (owner != null) Ask(new(ApopID, 0, owner.ID));
        else if (PlayerQuestData.Mine.HasApopQuestObjective(ApopID) || IsFighting) Ask(new(ApopID, npc?.monMapID ?? 0));
        else Apop.LoadApop(dialog, npc);
    }

    /// <summary>A second press asks again, because the first answer may be lost.</summary>
    static void Ask(RequestOpenApopQO request)
    {
        if (!PendingRequests.Send(request)) Tellum.Instance?.sendRequest(request);
    }

    /// <summary>The NPC that the interact key would use; it changes only when another one is clearly nearer.</summary>
    static NPCButton? Nearest()
    {
        if (nearestIn == Host.Current.Clock.Frame) return nearest;
        nearestIn = Host.Current.Clock.Frame;
        if (Entity.mainPlayer?.eGO.OrNull() is not { } player) return nearest = null;
        var here = player.Transform.WorldPosition;
        var (former, shortest) = (nearest, Near);
        nearest = null;
        foreach (var thing in GamepadNPCInteractor.Active)
        {
            if (thing is not NPCButton { IsAvailable: true } it) continue;
            // The one that the controller has marked comes first.
            if (it.highlightVisual is { IsActive: true }) return nearest = it;
            // The controller reaches no other; the pointer does.
            if (LastUsedInputDevice.IsGamepad) continue;
            float away = Vector3.Distance(it.Transform.WorldPosition with { Y = it.FeetY, Z = 0 }, here with { Z = 0 })
                - (it == former ? Lead : 0);
            if (away < shortest) (nearest, shortest) = (it, away);
        }
        return nearest;
    }

    float FeetY => (npc ?? (Entity?)owner)?.eGO.OrNull()?.Transform.WorldPosition.Y ?? Transform.WorldPosition.Y;

    /// <summary>Hidden until the entity is shown, then small, and at full scale for the nearest one.</summary>
    void Grow()
    {
        if (!ApopGO.IsAlive()) return;
        bool isThere = npc == null || npc.avt.OrNull() is { isLoading: false };
        float wanted = !isThere ? 0 : this == Nearest() ? 1 : SizeAtRest;
        grown += (wanted - grown) * MathF.Min(Growth * Clock.Delta, 1);
        float above = npc is { IsNamed: true } ? NameHeight : 0;
        (ApopGO.Transform.Scale, ApopGO.Transform.Position) = (new(grown, grown, 1), new(0, (grown - 1) / 2 + above, 0));
    }

    protected override void OnUpdate() => Grow();

    /// <summary>Over a player it stays above his name, however many lines that has.</summary>
    protected override void OnLateUpdate()
    {
        if (owner == null || Transform.Parent is not { } place || Camera.Main is not { } camera) return;
        float height = place.WorldPosition.Y;
        if (owner.nameTag is { IsActiveInScene: true, Transform: UiRect { RootCanvas: { } canvas } name })
            height = MathF.Max(height,
                camera.ScreenToWorld(new(canvas.WorldToScreen(name.ToWorld(name.Area.Max)), 0)).Y + AboveName * Transform.WorldScale.Y);
        Transform.WorldPosition = Transform.WorldPosition with { Y = height };
    }
}
