using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Story;

namespace Everglow.World;

/// <summary>The speech bubble over an NPC, or a player, that has a dialog.</summary>
public sealed class NPCButton : Component, IProximityInteractable, IWorldPress
{
    const float interactCooldown = 0.5f, SizeOnScreen = 0.13f, NameHeight = 0.55f;
    /// <summary>The state of the NPC's quest for the player; the names are those of the icons.</summary>
    public enum QuestState { ChatBubble, Exclamation, QuestionMark, QuestionMarkGray, SagaStart }

    // The scale of the icon of a distant NPC, the distance for full scale, how much nearer another NPC must be to take over, and the speed of the change.
    const float SizeAtRest = 0.6f, Near = 9, Lead = 0.6f, Growth = 9;

    /// <summary>Those that can be used by standing near them.</summary>
    public static readonly List<NPCButton> Active = [];

    static float lastInteraction = -1;
    [PerVisit] static NPCButton? nearest;
    static int nearestIn = -1;

    public SceneObject? ApopGO;
    /// <summary>Its children are the icons.</summary>
    public StateMachine? stateMachine;
    public SceneObject? highlightVisual;
    public SceneObject? inputActionIcon;

    float grown;

    [CodeOnly] public int ApopID { get; private set; }
    [CodeOnly] public Monster? npc { get; private set; }
    Player? owner;

    public bool IsAvailable => ApopGO is { IsActiveInScene: true };
    public Vector3 InteractPoint => Transform.WorldPosition;
    public float InteractRadius => 0;

    public void Init(int apopID, Monster owner)
    {
        (ApopID, npc) = (apopID, owner);
        SetButtonState(QuestState.ChatBubble);
    }

    /// <summary>For a player in the shape of an NPC; he cannot start his own dialog with the interact key.</summary>
    /// <param name="icon">The name of a quest state; others show the exclamation mark.</param>
    public void InitForPlayer(int apopID, Player speaker, string? icon)
    {
        (ApopID, owner) = (apopID, speaker);
        if (speaker.isMainPlayer) Active.Remove(this);
        SetButtonState(Enum.TryParse<QuestState>(icon, out var known) ? known : QuestState.Exclamation);
    }

    protected override void OnEnabled()
    {
        grown = 0;
        SetSelected(false);
        if (owner is not { isMainPlayer: true }) Active.Add(this);
    }

    protected override void OnDisabled()
    {
        Active.Remove(this);
        SetSelected(false);
    }

    public void SetSelected(bool on)
    {
        if (highlightVisual.IsAlive()) highlightVisual.IsActive = on;
        if (inputActionIcon.IsAlive()) inputActionIcon.IsActive = on;
    }

    public void SetButtonState(QuestState state) => stateMachine.OrNull()?.Change(state.ToString());

    public void OnWorldPress(Vector2 world) => Interact();

    /// <summary>Asks the server for the dialog.</summary>
    public void Interact()
    {
        if (Game.Instance is not { canInteractWithMap: true } || Clock.Now - lastInteraction is >= 0 and < interactCooldown) return;
        lastInteraction = Clock.Now;
        GamepadNPCInteractor.PlayInteractSound(null);
        Tellum.Instance?.sendRequest(owner == null ? new RequestOpenApopQO(ApopID, npc?.monMapID ?? 0) : new RequestOpenApopQO(ApopID, 0, owner.ID));
        ApopGreeting.Open(ApopID);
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
        foreach (var it in Active)
        {
            // The one that the controller has marked comes first.
            if (it.highlightVisual is { IsActive: true }) return nearest = it;
            float away = Vector3.Distance(it.Transform.WorldPosition with { Y = it.FeetY, Z = 0 }, here with { Z = 0 }) - (it == former ? Lead : 0);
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
        float above = npc is { IsNamed: true } || owner != null ? NameHeight : 0;
        (ApopGO.Transform.Scale, ApopGO.Transform.Position) = (new(grown, grown, 1), new(0, (grown - 1) / 2 + above, 0));
    }

    /// <summary>Keeps its size on the screen, whatever the scale of its entity.</summary>
    protected override void OnUpdate()
    {
        Grow();
        if (Camera.Main is not { } camera) return;
        float size = SizeOnScreen * camera.Size;
        var above = Transform.Parent?.WorldScale ?? Vector3.One;
        float height = size / NotZero(above.Y);
        Transform.Scale = new(size / NotZero(above.X), height, height);
    }

    static float NotZero(float scale) => MathF.Abs(scale) < 1e-4f ? 1 : scale;
}
