using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Ui.Pointer;

namespace Everglow.World;

/// <summary>The speech bubble over somebody who has something to say.</summary>
public sealed class NPCButton : Component, IProximityInteractable, IWorldPress
{
    const float interactCooldown = 0.5f, SizeOnScreen = 0.13f;

    /// <summary>Those that can be chosen by standing near them.</summary>
    public static readonly List<NPCButton> Active = [];

    static float lastInteraction = -1;

    public SceneObject? ApopGO;
    public SceneObject? highlightVisual;
    public SceneObject? inputActionIcon;

    [CodeOnly] public int ApopID { get; private set; }
    [CodeOnly] public Monster? npc { get; private set; }

    public bool IsAvailable => ApopGO is { IsActiveInScene: true };
    public Vector3 InteractPoint => Transform.WorldPosition;
    public float InteractRadius => 0;

    public void Init(int apopID, Monster owner) => (ApopID, npc) = (apopID, owner);

    protected override void OnEnabled()
    {
        SetSelected(false);
        Active.Add(this);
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

    public void OnWorldPress(Vector2 world) => Interact();

    /// <summary>Asks the server to let them talk.</summary>
    public void Interact()
    {
        if (Game.Instance is not { canInteractWithMap: true } || Clock.Now - lastInteraction is >= 0 and < interactCooldown) return;
        lastInteraction = Clock.Now;
        GamepadNPCInteractor.PlayInteractSound(null);
        Tellum.Instance?.sendRequest(new RequestOpenApopQO(ApopID, npc?.monMapID ?? 0));
        ApopGreeting.Open(ApopID);
    }

    /// <summary>Keeps its size on the screen, whoever carries it.</summary>
    protected override void OnUpdate()
    {
        if (Camera.Main is not { } camera) return;
        float size = SizeOnScreen * camera.Size;
        var above = Transform.Parent?.WorldScale ?? Vector3.One;
        float height = size / NotZero(above.Y);
        Transform.Scale = new(size / NotZero(above.X), height, height);
    }

    static float NotZero(float scale) => MathF.Abs(scale) < 1e-4f ? 1 : scale;
}
