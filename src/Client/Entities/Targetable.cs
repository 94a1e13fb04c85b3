using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;

namespace Everglow.Entities;

/// <summary>Makes an entity clickable, and marks it while it is the player's target.</summary>
public sealed class Targetable : Component
{
    public enum targetType { Ally, Enemy, Neutral }

    public static readonly Dictionary<targetType, Color> TargetColors = new()
    {
        [targetType.Ally] = new(95 / 255f, 1, 78 / 255f), [targetType.Enemy] = new(244 / 255f, 20 / 255f, 17 / 255f),
    };

    [PerVisit] static SceneObject? currentTargetIcon;
    SceneObject? targetIcon;
    SpriteRenderer? targetIconRenderer;

    /// <summary>Raised by each one when it starts.</summary>
    public static Signal<Targetable> TargetAdded { get; } = new();
    /// <summary>Raised when the player presses the friend who is his target already.</summary>
    public static Signal<Entity> FriendPressedAgain { get; } = new();
    /// <summary>Raised when its entity becomes the player's new target.</summary>
    public Signal<Entity> targetClicked { get; } = new();

    [CodeOnly] public Entity? target { get; private set; }
    [CodeOnly] public SceneObject? buttonParent;

    /// <summary>The one that a collider belongs to.</summary>
    public static Targetable? Of(Collider? body) => body?.Object.Get<Targetable>() ?? body?.Transform.Parent?.Object.GetAbove<Targetable>();

    protected override void OnEnabled()
    {
        SetButton();
        if (target != null) Watch(target);
    }

    void Watch(Entity entity)
    {
        Hear(entity.OnGameObjectLoaded, RestoreIcon);
        Hear(entity.Footprint.Changed, () =>
        {
            targetIcon.OrNull()?.Destroy();
            targetIcon = null;
            RestoreIcon(null);
        });
    }

    /// <summary>The mark is a child of the figure, so it is lost when the entity changes clothes.</summary>
    void RestoreIcon(SceneObject? figure)
    {
        if (target != null && Entity.mainPlayer?.target == target && !targetIcon.IsAlive()) setTargetIconColor();
    }

    public void SetButton()
    {
        if (Object.Get<ButtonAttach>() is { } buttons) buttonParent = buttons.ButtonParent;
    }

    public void init(Entity entity) => target = entity;

    protected override void OnStart()
    {
        if (Entity.mainPlayer == null) return;
        target = Entity.Nearby(Object.Name);
        if (target == null) return;
        Watch(target);
        CreateIcon();
        TargetAdded.Raise(this);
        // A controller can aim at it as soon as it appears.
        if (Entity.mainPlayer.target == target) newTarget();
        if (target.isMainPlayer || Object.Get<BoxCollider>() != null) return;
        var area = Object.Add<BoxCollider>();
        (area.IsTrigger, area.Size, area.Offset) = (true, new(2.77f, 7.13f), new(0, 3.17f));
        Object.Layer = target.TouchLayer;
    }

    void CreateIcon()
    {
        if (targetIcon.IsAlive()) return;
        var ring = target?.FootprintRing ?? Object.FindDeep("FootprintRing")?.Transform;
        if (ring == null || Library.Load<Template>("Prefab/TargetShadow") is not { } template) return;
        targetIcon = template.Instantiate(ring.Parent);
        targetIcon.Transform.Scale = ring.Scale * new Vector3(0.18655097f, 0.6666667f, 1);
        targetIcon.Transform.WorldPosition = ring.WorldPosition;
        if (targetIcon.Find("SelectedAnim") is { } mark) mark.Transform.Scale = Vector3.One;
        targetIcon.IsActive = false;
        targetIconRenderer = targetIcon.GetBelow<SpriteRenderer>(true);
        if (target is { } it && it.IsHumanoid() && targetIconRenderer != null) targetIconRenderer.Order = 0;
    }

    /// <summary>Shows its mark, red for enemies, and hides all others.</summary>
    public void setTargetIconColor()
    {
        HideIcon();
        if (Entity.mainPlayer?.target is not { } aim) return;
        CreateIcon();
        if (!targetIcon.IsAlive())
        {
            Log.Error("Missing Footprint Ring! " + aim.Name);
            return;
        }
        targetIcon.IsActive = true;
        if (targetIconRenderer != null) targetIconRenderer.Color = TargetColors[aim.isHostile ? targetType.Enemy : targetType.Ally];
        currentTargetIcon = targetIcon;
    }

    public static void HideIcon()
    {
        if (currentTargetIcon.IsAlive()) currentTargetIcon.IsActive = false;
    }

    public void newTarget()
    {
        targetClicked.Raise(target!);
        setTargetIconColor();
    }

    /// <summary>Called by the code that finds the target under the pointer.</summary>
    public void OnMouseDown() => ClickMe();

    public void ClickMe()
    {
        if (target == null || Entity.mainPlayer is not { } player) return;
        if (DevMode.IsOn) Engine.Platform.Desktop.Clipboard = target.MetaData;
        Object.GetBelow<IWorkedWithTarget>()?.Press();
        if (Devices.Keyboard.Modifiers.HasFlag(Modifiers.Ctrl) && player.isStaff())
        {
            Tellum.Instance?.sendRequest(new RequestKillTarget(target.TargetString));
            return;
        }
        if (target == player) return;
        if (player.target == target)
        {
            if (target.isHostile) player.fighter.Attack(false);
            else FriendPressedAgain.Raise(target);
            return;
        }
        player.target = target;
        if (player.target == target) newTarget();
    }

    /// <summary>The button is still held down.</summary>
    public void Held()
    {
        if (target != null && Entity.mainPlayer is { } player && player.target == target) player.fighter.Attack(true);
    }

    /// <summary>Turns the object towards another one.</summary>
    public void FlipXScale(Transform to)
    {
        float way = to.WorldPosition.X - Transform.WorldPosition.X;
        if (way < 0 == Transform.Scale.X > 0 && way != 0) Transform.Scale = Transform.Scale with { X = -Transform.Scale.X };
    }
}

/// <summary>Something that an entity carries and that a click on the entity works, too.</summary>
public interface IWorkedWithTarget
{
    void Press();
}
