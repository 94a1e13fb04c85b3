using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>A handle: dragging it moves something on the stage.</summary>
public sealed class StageDrag : Component, IPointerDown, IDrag
{
    /// <summary>What it moves; null for nothing.</summary>
    [CodeOnly] public Func<IStaged?> Thing { get; set; } = static () => null;

    IStaged? directMoveTransform;
    Vector2 from, pressed;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    public void OnPointerDown(PointerEvent e)
    {
        directMoveTransform = e.Button == PointerButton.Left ? Thing() : null;
        if (directMoveTransform == null) return;
        Editor.UserClickedOnActor(directMoveTransform);
        (from, pressed) = (directMoveTransform.Line.GetPoint(directMoveTransform.XValue()), Editor.player.view.ToFilm(e.Position));
    }

    public void OnDrag(PointerEvent e)
    {
        if (directMoveTransform == null) return;
        var way = Editor.player.view.ToFilm(e.Position) - pressed;
        directMoveTransform.MoveTo(from + (directMoveTransform is CutsceneActor ? Seen(way) : way));
    }

    /// <summary>A way over the picture as one on the stage, which the camera turns and enlarges.</summary>
    static Vector2 Seen(Vector2 way)
    {
        var camera = Editor.player.cam.Line;
        way *= Editor.player.view.StageUnits / MathF.Max(camera.GetFloat(CameraLine.Scale), 0.01f);
        return Vector2.Transform(way, Matrix3x2.CreateRotation(camera.GetFloat(CameraLine.Turn) * MathF.PI / -180));
    }
}

/// <summary>Where things stand, whatever they are.</summary>
static class StagedPlace
{
    /// <summary>The value of its line that says how far to the right it stands; how far up follows it.</summary>
    public static int XValue(this IStaged thing) => thing is CutsceneActor ? ActorLine.X : BoxLine.X;

    public static void MoveTo(this IStaged thing, Vector2 to)
    {
        int x = thing.XValue();
        Dialogger_EditorManager.Instance!.Change(thing, thing.Line.With(x, Written(to.X)).With(x + 1, Written(to.Y)));
    }

    /// <summary>The line of an actor with his place cut to hundredths.</summary>
    public static Dialogger_Command InHundredths(Dialogger_Command line)
    {
        for (int i = ActorLine.X; i <= ActorLine.Z; i++)
            if (decimal.TryParse(line.GetString(i), out decimal at) && decimal.Round(at, 2) != at)
                line = line.With(i, $"{decimal.Floor(at * 100) / 100:0.##}");
        return line;
    }

    /// <summary>In tenths, which the fields have room for.</summary>
    static string Written(float at) => $"{MathF.Round(at, 1)}";
}
