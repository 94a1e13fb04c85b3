using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Machines;

/// <summary>Lets the player use a machine from the server, which does its work when the server says so.</summary>
public sealed class MachineInteract : Component, IWorldPress, ITrigger
{
    const float InFront = -4, OnGround = 2;

    Machine machine = null!;

    /// <summary>Whether the player has used it, or everything is done.</summary>
    [CodeOnly] public bool isActivated { get; private set; }

    public void Setup(Machine its)
    {
        machine = its;
        if (its.machineData is not { } data) return;
        bool isClicked = data.interactionType == InteractionType.CLICK;
        Object.Layer = Layers.Find(isClicked ? "UI" : "Level");
        Transform.Position = Transform.Position with { Z = isClicked ? InFront : OnGround };
        if (!isClicked && Object.Get<Collider>() is { } area) area.IsTrigger = true;
        Object.IsActive = Requirements.CreateRequirements(data.Requirements).hasRequirements();
    }

    protected override void OnEnabled() => Hear(ResponseMachineInteraction.OnMachineInteraction, OnMachineInteraction);

    void OnMachineInteraction(int id)
    {
        if (id != machine.ID || machine.machineData is not { } data) return;
        foreach (var action in data.Actions) action.Execute();
        isActivated = data.Actions.TrueForAll(static action => action.ActionComplete);
        if (isActivated && data.KillOnComplete) Object.Destroy();
    }

    void Activate(InteractionType how)
    {
        if (machine.machineData?.interactionType == how) isActivated = true;
    }

    public void OnWorldPress(Vector2 world) => Activate(InteractionType.CLICK);

    void ITrigger.Enter(Collider other) => StepOn(other);
    void ITrigger.Stay(Collider other) => StepOn(other);

    void StepOn(Collider other)
    {
        if (!isActivated && !GameHold.Has(Held.Keys) && MapZone.IsPlayer(other)) Activate(InteractionType.COLLIDE);
    }

    void ITrigger.Exit(Collider other) { }
}
