using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Text;

namespace Everglow.World;

/// <summary>Keeps the arrow of an exit in sight: before furniture, and in the picture when the screen is too narrow for the cell.</summary>
[ForArchives]
public sealed class ArrowInView : Component
{
    const float Margin = 0.5f;
    /// <summary>Away from its own place, it may meet people and things, and lies over them.</summary>
    const int OverPeople = 1000010;

    /// <summary>Covers the arrow and its name.</summary>
    [Required] public BoxCollider area = null!;

    readonly List<Renderer> signs = [];
    MapArrow? arrow;
    MapArrow.ArrowDirection direction;
    float home;

    protected override void OnStart()
    {
        home = Transform.WorldPosition.X;
        arrow = Object.Get<MapArrow>();
        direction = arrow?.Direction ?? default;
        if (arrow?.spriteRenderer is { } picture) signs.Add(picture);
        if (Object.GetBelow<WorldText>(true) is { } name) signs.Add(name);
        Raise(false);
    }

    /// <summary>In a house, players put their furniture anywhere.</summary>
    void Raise(bool isAway)
    {
        bool isOver = isAway || Area.isHouse;
        foreach (var sign in signs) (sign.SortingLayer, sign.Order) = isOver ? ("Default", OverPeople) : ("BGFront", 20);
    }

    protected override void OnLateUpdate()
    {
        if (Camera.Main is not { } camera) return;
        float half = camera.Size * camera.Aspect - Margin, middle = camera.Transform.WorldPosition.X;
        float moved = Transform.WorldPosition.X - home;
        var (left, right) = (area.Bounds.Min.X - moved - middle + half, area.Bounds.Max.X - moved - middle - half);
        float away = left < 0 ? -left : right > 0 ? -right : 0;
        if (away == moved) return;
        Transform.WorldPosition = Transform.WorldPosition with { X = home + away };
        Point(away);
        Raise(away != 0);
    }

    /// <summary>An arrow up or down also tells the side, as long as the exit is outside the picture.</summary>
    void Point(float away)
    {
        if (arrow == null) return;
        var now = (direction, away) switch
        {
            (MapArrow.ArrowDirection.Up, < 0) => MapArrow.ArrowDirection.TopRight,
            (MapArrow.ArrowDirection.Up, > 0) => MapArrow.ArrowDirection.TopLeft,
            (MapArrow.ArrowDirection.Down, < 0) => MapArrow.ArrowDirection.BottomRight,
            (MapArrow.ArrowDirection.Down, > 0) => MapArrow.ArrowDirection.BottomLeft,
            _ => direction,
        };
        if (arrow.Direction == now) return;
        arrow.Direction = now;
        arrow.Apply();
    }
}
