using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;

namespace Everglow.Story;

/// <summary>A picture, a person or a thing on the stage of a cutscene.</summary>
public sealed partial class CutsceneActor : Component
{
    /// <summary>How large figures are drawn, whose own units are those of the world.</summary>
    internal const float FigureSize = 60;

    static readonly int hidden = Layers.Find("Default"), seen = Layers.Find("Cutscene");

    readonly Dictionary<SpriteRenderer, Color> colors = [];
    Dialogger_MovementTransform mover = null!;
    SortingGroup group = null!;
    Animator? animator;
    SceneObject it = null!;
    string lastState = "";

    /// <summary>Takes something over that was made for the stage.</summary>
    internal static CutsceneActor Mount(SceneObject it, Transform stage, float size)
    {
        var carrier = new SceneObject(it.Name, stage);
        var made = carrier.Add<CutsceneActor>();
        (made.it, made.mover, made.group) = (it, carrier.Add<Dialogger_MovementTransform>(), carrier.Add<SortingGroup>());
        made.group.SortingLayer = "Cutscene-0";
        it.Transform.SetParent(carrier.Transform, false);
        (it.Transform.Position, it.Transform.Scale) = (default, new(size, size, 1));
        it.IsActive = true;
        made.animator = it.GetBelow<Animator>(true);
        Util.SetLayerRecursively(carrier, hidden);
        return made;
    }

    /// <summary>Shows, moves and tints it.</summary>
    internal void Place(Dialogger_Command line)
    {
        if (line.GetInt(12) is not -1 and var on) it.IsActive = on == 1;
        Util.SetLayerRecursively(Object, line.GetInt(1) != 0 ? seen : hidden);
        group.Order = line.GetInt(3);
        Tint(line.GetColor(9, Color.Clear));
        mover.Move(line.GetPoint(5), line.GetFloat(4), line.GetFloat(10), line.GetString(8), line.GetFloat(11),
            line.GetInt(2) switch { -1 => true, 1 => false, _ => null });
    }

    void Tint(Color tint)
    {
        if (colors.Count == 0)
        {
            if (tint == Color.White) return;
            var sprites = new List<SpriteRenderer>();
            it.GetAllBelow(sprites, true);
            foreach (var sprite in sprites) colors[sprite] = sprite.Color;
        }
        foreach (var (sprite, own) in colors)
            if (sprite.IsAlive()) sprite.Color = own * tint;
    }

    /// <summary>Ends the pause of an animation that has waited for the next page.</summary>
    internal void GoOn()
    {
        if (animator != null) animator.Speed = 1;
    }

    /// <summary>Plays an animation; "n" keeps the present one. Behind a comma it may say at which share of it to begin.</summary>
    internal void Play(string state, float start)
    {
        state = state.Split('#')[0];
        if (state == "n" || state == lastState) return;
        string[] parts = state.Split(',');
        if (parts.Length > 1 && float.TryParse(parts[1], out float share)) start = share;
        if (animator?.Has(parts[0]) != true)
        {
            Log.Warning($"{Object.Name} has no animation '{parts[0]}'");
            return;
        }
        lastState = state;
        animator.Speed = 1;
        animator.Play(parts[0], start > 0 ? start : null);
    }
}
