using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.World;
using Screen = Everglow.Engine.Platform.Screen;

namespace Everglow.Social;

/// <summary>Keeps a speech bubble over the head of its speaker, within the screen and with its tail towards the speaker.</summary>
public sealed class UIBubbleTrack : Component
{
    // The gap between two bubbles as a share of the screen's height, and how fast they move apart.
    const float Size = 0.55f, Gap = 0.008f, Haste = 10;

    static readonly List<UIBubbleTrack> activeBubbles = [];

    [Required] public TextLabel textfield = null!;
    /// <summary>The tail.</summary>
    public UiRect? lead;
    public Vector3 Offset = new(0, 1.8f, 0);
    /// <summary>The distance to the edges of the screen, in pixels.</summary>
    public int screenMargin = 16;

    readonly List<Graphic> graphics = [];
    /// <summary>The area of the screen that it covers.</summary>
    Rect seen;
    float lift;

    /// <summary>The object that the bubble is shown over.</summary>
    [CodeOnly] public SceneObject? tracked;

    /// <summary>Shows a text. It replaces an older bubble of the same speaker.</summary>
    /// <param name="owner">The bubble is removed together with this entity.</param>
    public void Say(Entity? owner, SceneObject over, string text)
    {
        foreach (var other in activeBubbles.FindAll(other => other != this && other.tracked == over)) other.Object.Destroy();
        (tracked, textfield.Text) = (over, text);
        Transform.Scale = new(Size);
        if (owner != null) Hear(owner.leavingScene, _ => Object.Destroy());
        Layout.Now((UiRect)Transform);
        Follow();
    }

    protected override void OnEnabled()
    {
        activeBubbles.Add(this);
        Object.GetAllBelow(graphics, true);
        Hear(MapCell.OnChangeCellStart, () => Object.Destroy());
    }

    protected override void OnDisabled() => activeBubbles.Remove(this);

    protected override void OnLateUpdate() => Follow();

    void Follow()
    {
        if (!tracked.IsAlive() || Camera.Main is not { } camera) return;
        var anchor = tracked.Transform.WorldPosition + Offset;
        var place = ClampToScreen(camera, anchor);
        Transform.WorldPosition = place with { Z = Transform.WorldPosition.Z };
        UpdateLead(anchor);
    }

    void UpdateLead(Vector3 anchor)
    {
        if (!lead.IsAlive() || textfield.Transform.Parent is not UiRect body) return;
        float half = MathF.Max(body.Size.X / 2 - lead.Size.X * MathF.Abs(lead.Scale.X), 0);
        lead.Place = lead.Place with { X = Math.Clamp(lead.Parent!.ToLocal(new(anchor.X, anchor.Y)).X, -half, half) };
    }

    /// <summary>
    /// Always between the upper and the lower edge of the screen; but it leaves the screen at the sides together with its speaker.
    /// </summary>
    Vector3 ClampToScreen(Camera camera, Vector3 anchor)
    {
        var at = camera.WorldToScreen(anchor);
        var now = camera.WorldToScreen(Transform.WorldPosition);
        float left = 0, right = 0, down = 0, up = 0;
        Span<Vector3> corners = stackalloc Vector3[4];
        foreach (var graphic in graphics)
        {
            graphic.Rect.Corners(corners);
            foreach (var corner in corners)
            {
                var off = camera.WorldToScreen(corner) - now;
                (left, right, down, up) = (MathF.Max(left, -off.X), MathF.Max(right, off.X), MathF.Max(down, -off.Y), MathF.Max(up, off.Y));
            }
        }
        var safe = Screen.SafeArea;
        Vector2 min = safe.Min + new Vector2(screenMargin), max = safe.Max - new Vector2(screenMargin);
        if (at.X >= min.X && at.X <= max.X) at.X = MathF.Max(min.X + left, MathF.Min(at.X, max.X - right));
        float free = MakeWay(new(at.X - left, at.Y - down, left + right, down + up)) - at.Y + down;
        lift += (free - lift) * MathF.Min(Haste * Clock.Delta, 1);
        at.Y = MathF.Max(min.Y + down, MathF.Min(at.Y + lift, max.Y - up));
        seen = new(at.X - left, at.Y - down, left + right, down + up);
        return camera.ScreenToWorld(at);
    }

    /// <summary>Moves up to make room for newer bubbles, as lines do in the chat.</summary>
    /// <returns>Its lower edge.</returns>
    float MakeWay(Rect wanted)
    {
        float gap = Screen.Height * Gap;
        for (int i = activeBubbles.Count - 1, again = activeBubbles.Count; i >= 0 && activeBubbles[i] != this; i--)
        {
            if (!activeBubbles[i].seen.Overlaps(wanted)) continue;
            wanted.Y = activeBubbles[i].seen.Max.Y + gap;
            // After the move it may overlap a bubble that was checked before.
            if (again-- > 0) i = activeBubbles.Count;
        }
        return wanted.Y;
    }
}
