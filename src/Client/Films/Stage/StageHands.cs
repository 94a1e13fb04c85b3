using System.Numerics;
using Everglow.Editing;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>Moves what is selected with the arrow keys, and scales it with Ctrl and the wheel.</summary>
[RunOrder(-10)]                                    // before the stage, which waits for them
public sealed class StageHands : Component
{
    /// <summary>Units a second, and with the left or the right Shift.</summary>
    const float Speed = 200, Slow = 80, Fast = 500;
    const float Notch = 0.1f, Smallest = 0.25f;

    /// <summary>What is being scaled, as it was before, until Ctrl is released.</summary>
    readonly List<(CutsceneActor Actor, Dialogger_Command Line)> scaled = [];
    Vector2 centre;
    float factor;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;
    static Keyboard Keys => Devices.Keyboard;

    protected override void OnEnabled() => Hear(Editor.Settling, static () => TextInput.Active?.Deactivate());

    protected override void OnUpdate()
    {
        var way = Editor.blockArrowKeys ? default : Arrows();
        if (way != default)
            foreach (var thing in Editor.selectionList.Things) MoveObject(thing, way);
        if (!Keys.Modifiers.HasFlag(Modifiers.Ctrl) || DialogGround.IsShown) scaled.Clear();
        else if (Devices.Mouse.Wheel.Y != 0) ScrollWheeler(Devices.Mouse.Wheel.Y);
        Editor.isDragging = way != default || scaled.Count > 0 || Devices.Mouse.Left.IsDown || Devices.Touch is { Fingers.Count: > 0 };
    }

    static Vector2 Arrows()
    {
        static int Held(Key key) => Keys[key].IsDown ? 1 : 0;
        var way = new Vector2(Held(Key.RightArrow) - Held(Key.LeftArrow), Held(Key.UpArrow) - Held(Key.DownArrow));
        return way == default ? way : Vector2.Normalize(way);
    }

    void MoveObject(IStaged thing, Vector2 way)
    {
        float speed = Keys[Key.RightShift].IsDown ? Fast : Keys[Key.LeftShift].IsDown ? Slow : Speed;
        // The picture follows the keys, so the camera moves against them.
        var step = way * speed * Clock.Delta * (thing == Editor.player.cam ? -1 : 1);
        thing.MoveTo(thing.Line.GetPoint(thing.XValue()) + step);
    }

    /// <summary>Scales the selected actors together, around their middle.</summary>
    void ScrollWheeler(float notches)
    {
        if (scaled.Count == 0)
        {
            scaled.AddRange(Editor.selectionList.Things.OfType<CutsceneActor>().Select(static actor => (actor, actor.Line)));
            if (scaled.Count == 0) return;
            centre = CalculateMedianPoint([.. scaled.Select(static it => it.Line.GetPoint(ActorLine.X))]);
            factor = 1;
        }
        factor = MathF.Max(Smallest, factor + notches * Notch * (Keys.Modifiers.HasFlag(Modifiers.Shift) ? 0.5f : 1));
        foreach (var (actor, line) in scaled)
        {
            var at = centre + (line.GetPoint(ActorLine.X) - centre) * factor;
            float scale = MathF.Round(line.GetFloat(ActorLine.Scale) * factor, 3);
            Editor.Change(actor, actor.Line.With(ActorLine.Scale, FieldValue.Write(scale)));
            actor.MoveTo(at);
        }
    }

    /// <summary>The median of each coordinate; of two in the middle it is the larger one.</summary>
    static Vector2 CalculateMedianPoint(Vector2[] places)
    {
        int middle = places.Length / 2;
        return new(places.Select(static it => it.X).Order().ElementAt(middle), places.Select(static it => it.Y).Order().ElementAt(middle));
    }
}
