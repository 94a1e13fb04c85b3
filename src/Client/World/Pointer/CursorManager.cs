using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Changes the mouse cursor to show what a click would do.</summary>
public sealed class CursorManager : Component
{
    public enum CursorType { Arrow, Pointer, Sword }

    public static readonly Vector2 Hotspot = Vector2.One;

    readonly Sprite?[] textures = new Sprite?[3];
    bool applied;

    public CursorType current { get; private set; }

    /// <summary>Creates it at the start of the game, if there is a mouse.</summary>
    public static void Bootstrap()
    {
        if (Platform.IsMobile) return;
        var it = new SceneObject("CursorManager");
        it.Add<CursorManager>();
        Scenes.Keep(it);
    }

    protected override void OnCreated()
    {
        foreach (var type in Enum.GetValues<CursorType>()) textures[(int)type] = Library.Load<Sprite>("Cursors/Cursor_" + type);
    }

    protected override void OnUpdate() => Set(Resolve(UiEvents.Hovered, Devices.Mouse.Position));

    protected override void OnDestroyed() => Devices.Mouse.SetCursor(null, default);

    void Set(CursorType type)
    {
        if (applied && type == current) return;
        (applied, current) = (true, type);
        Devices.Mouse.SetCursor(textures[(int)type], Hotspot);
    }

    static CursorType Resolve(SceneObject? hovered, Vector2 screenPosition)
    {
        if (hovered == null) return ResolveWorld(screenPosition);
        return IsClickableUI(hovered) || hovered.GetAbove<ILinkArea>()?.HasLinkAt(screenPosition) == true
            ? CursorType.Pointer : CursorType.Arrow;
    }

    /// <summary>Whether the nearest control reacts to clicks. Text fields have a cursor of their own.</summary>
    static bool IsClickableUI(SceneObject hit)
    {
        for (var at = hit.Transform; at != null; at = at.Parent)
        {
            if (at.Object.Get<Control>() is { } control and not TextInput) return control.IsUsable;
            if (at.Object.Get<mouseObject>() != null || at.Object.Get<CustomButton>() != null || at.Object.Get<IActionButton>() != null)
                return true;
        }
        return false;
    }

    static CursorType ResolveWorld(Vector2 screenPosition)
    {
        if (!InputManager.InputEnabled || !WorldPointer.TryWorld(screenPosition, out var world)) return CursorType.Arrow;
        if (WorldPointer.FindThing(world) is { } thing)
            return thing.Object.Get<IWorldPress>() != null ? CursorType.Pointer : CursorType.Arrow;
        return ForEntity(WorldPointer.FindBody(world)?.target);
    }

    static CursorType ForEntity(Entity? entity) => entity switch
    {
        null or { isMainPlayer: true } => CursorType.Arrow,
        { isHostile: true, currentState: not Entity.State.Dead } => CursorType.Sword,
        _ => CursorType.Pointer,
    };
}
