using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>Lies over an actor of the stage, and moves him when it is dragged.</summary>
public sealed class Dialogger_EditorComponents_Actor : Component
{
    /// <summary>The middle of the actor, which the handle follows.</summary>
    Transform actorTrack = null!;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    public CutsceneActor Actor { get; private set; } = null!;

    public void Follow(CutsceneActor actor)
    {
        (Actor, Object.Name, actorTrack) = (actor, actor.Name, MiddleOf(actor));
        Object.Get<StageDrag>()!.Thing = () => actor;
    }

    static Transform MiddleOf(CutsceneActor actor)
    {
        var middle = new SceneObject("Middle", actor.Transform).Transform;
        // That of people and monsters is their neck, since text boxes cover the rest.
        if (actor.Object.FindDeep("CastTarget") is { } chest && actor.Object.FindDeep("CameraFocus") is { } head)
        {
            middle.WorldPosition = (chest.Transform.WorldPosition + head.Transform.WorldPosition) / 2;
            return middle;
        }
        var sprites = new List<SpriteRenderer>();
        actor.Object.GetAllBelow(sprites);
        if (sprites.Count == 0) return middle;
        var (left, right) = (sprites.Min(static it => it.Bounds.Min.X), sprites.Max(static it => it.Bounds.Max.X));
        var (low, high) = (sprites.Min(static it => it.Bounds.Min.Y), sprites.Max(static it => it.Bounds.Max.Y));
        middle.WorldPosition = new((left + right) / 2, (low + high) / 2, 0);
        return middle;
    }

    /// <summary>Goes to where the actor is now, or away while nobody sees him, or while it would cover the tools of a text box.</summary>
    internal void Place(CutsceneView view, List<Dialogger_EditorComponents_Box> boxes)
    {
        bool isSeen = CastList.IsVisible(Actor);
        if (isSeen) view.PutOver(Object, actorTrack);
        if (isSeen && Editor.selectionList.Main is Dialogger_BoxController)
        {
            var area = ((UiRect)Object.Transform).AreaOnScreen();
            foreach (var box in boxes) isSeen &= !box.HasToolUnder(area);
        }
        if (Object.IsActive != isSeen) Object.IsActive = isSeen;
    }
}
