using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Photos;

/// <summary>The buttons of a figure or a sticker. They stand below it, or above where there is no room.</summary>
public sealed class PhotoTools : Component
{
    /// <summary>The free edge of the screen below them; at its right side above them too.</summary>
    public float margin = 150;
    /// <summary>What the buttons of the camera take of the lower right corner.</summary>
    public Vector2 corner = new(306, 316);
    /// <summary>How long they stay where they are after one was held, in seconds, so that the next press finds it again.</summary>
    public float rest = 1.5f;

    readonly List<CustomButton> held = [];
    float restsUntil;

    protected override void OnCreated() => Object.GetAllBelow(held, true);
    protected override void OnEnabled() => Follow();

    /// <summary>Does not rest any longer.</summary>
    public void Follow() => restsUntil = 0;

    /// <param name="place">What they belong to, seen from the middle of the screen.</param>
    /// <param name="origin">Where their parent is.</param>
    public void StandBy(Rect place, Vector2 origin = default)
    {
        // What turns or grows has another edge in each frame, and a button that slid away would no longer be held.
        if (held.Exists(static it => it.IsPressed)) restsUntil = Clock.Unscaled + rest;
        var bar = (UiRect)Transform;
        if (Clock.Unscaled < restsUntil || bar.RootCanvas is not { } canvas) return;
        var (room, screen) = (bar.Size / 2, canvas.Rect.Area);
        bool isRight = place.Center.X + room.X > screen.Max.X - corner.X;
        float lowest = screen.Min.Y + room.Y + (isRight ? corner.Y : margin), below = place.Min.Y - room.Y;
        Vector2 at = new(place.Center.X, below < lowest ? place.Max.Y + room.Y : below),
            highest = screen.Max - room - new Vector2(0, isRight ? margin : 0);
        bar.Place = Vector2.Clamp(at, new(screen.Min.X + room.X, lowest), highest) - origin;
    }
}
