using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>An area of the ground that reacts when the player steps on it.</summary>
public abstract class MapZone : Component, ITrigger
{
    /// <summary>How long the server may take to answer before the player can try again.</summary>
    const float LongestAnswer = 1.2f;

    MapQuestion Question => field ??= new(this);
    protected bool playerOverlapping { get; private set; }
    float enteredAt;

    protected override void OnEnabled()
    {
        playerOverlapping = false;
        Object.Layer = Layers.Find("Level");
        Transform.Position = Transform.Position with { Z = 2 };
        if (Object.Get<Collider>() is { } area) (area.IsTrigger, area.Enabled) = (true, true);
    }

    /// <summary>Whether the player has come on foot, and did not stand on it when he arrived in this place.</summary>
    bool HasWalkedHere => MovementController.IsPlayerMoving
        && Area.currentArea?.CurrentCell is { } cell && Object.Get<Collider>()?.Contains(cell.ArrivedAt) != true;

    void Enter()
    {
        (playerOverlapping, enteredAt) = (true, Clock.Unscaled);
        if (HasWalkedHere) UILoader.GoOnFoot();
        OnPlayerEnter();
    }

    /// <summary>Reacts again to a player who stands on it already: it may have refused him, or the answer was lost.</summary>
    /// <returns>Whether he stands on it.</returns>
    internal bool TryAgain()
    {
        if (playerOverlapping && Clock.Unscaled - enteredAt >= LongestAnswer) Enter();
        return playerOverlapping;
    }

    /// <summary>Asks the player who stands on it a question, which closes when he leaves.</summary>
    protected void Ask(string title, string message, string yes, Action onYes, string no, bool blocksScreen = true) =>
        Question.Ask(title, message, yes, onYes, no, blocksScreen);

    public static bool IsPlayer(Collider other) => Entity.mainPlayer is { } player && other.Object == player.eGO;

    void ITrigger.Enter(Collider other)
    {
        if (!IsPlayer(other)) OnOtherEnter(other);
        else if (!GameHold.Has(Held.Keys)) Enter();
    }

    // Somebody may have held the game when the player came.
    void ITrigger.Stay(Collider other)
    {
        if (!playerOverlapping && !GameHold.Has(Held.Keys) && IsPlayer(other)) Enter();
    }

    void ITrigger.Exit(Collider other)
    {
        if (!IsPlayer(other)) return;
        playerOverlapping = false;
        Question.TakeBack();
    }

    protected abstract void OnPlayerEnter();
    protected virtual void OnOtherEnter(Collider other) { }
}
