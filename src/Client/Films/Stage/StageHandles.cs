using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>Lays handles over the stage: one on each actor and each text box, and a bar on the actor nearest to the pointer.</summary>
public sealed class StageHandles : Component
{
    [Required] public Template actorHandle = null!, boxHandle = null!;
    /// <summary>Moves the actor that it stands on, and turns him left and right.</summary>
    [Required] public UiRect bar = null!;
    [Required] public Button lookLeft = null!, lookRight = null!;

    readonly List<ActorHandle> handles = [];
    readonly List<SpriteRenderer> sprites = [];
    Dialogger_Manager? stage;
    /// <summary>The actor under the bar.</summary>
    CutsceneActor? nearest;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    /// <param name="Middle">Follows the middle of the actor.</param>
    readonly record struct ActorHandle(CutsceneActor Actor, SceneObject Object, Transform Middle);

    protected override void OnCreated()
    {
        bar.Object.Get<StageDrag>()!.Thing = () => nearest;
        lookLeft.Clicked.Add(() => Editor.Set(nearest!, ActorLine.Facing, "-1"));
        lookRight.Clicked.Add(() => Editor.Set(nearest!, ActorLine.Facing, "1"));
    }

    protected override void OnEnabled()
    {
        Hear(Editor.Refreshed, Renew);
        Renew();
    }

    /// <summary>Gives handles to those who are new on the stage. They go with it.</summary>
    void Renew()
    {
        var present = Editor.player;
        if (present.IsAssetLoadInProgress) return;
        if (stage != present) handles.Clear();
        stage = present;
        foreach (var box in stage.boxList)
            if (box.Object.GetBelow<BoxHandle>(true) == null) boxHandle.Instantiate(box.box).Get<BoxHandle>()!.Follow(box);
        foreach (var actor in stage.actorList)
            if (actor.Kind != "bg" && !handles.Exists(handle => handle.Actor == actor)) handles.Add(Make(actor));
    }

    ActorHandle Make(CutsceneActor actor)
    {
        sprites.Clear();
        actor.Object.GetAllBelow(sprites);
        var middle = new SceneObject("Middle", actor.Transform).Transform;
        if (sprites.Count > 0)
            middle.WorldPosition = new(sprites.Select(static sprite => sprite.Bounds).Aggregate(Rect.Around).Center, 0);
        var handle = actorHandle.Instantiate(stage!.view.image.Rect);
        handle.Get<StageDrag>()!.Thing = () => actor;
        return new(actor, handle, middle);
    }

    protected override void OnLateUpdate()
    {
        float best = float.PositiveInfinity, pointer = stage!.view.ToFilm(InputManager.MousePosition).X;
        ActorHandle? found = null;
        foreach (var handle in handles)
        {
            bool isSeen = CastList.IsVisible(handle.Actor);
            if (handle.Object.IsActive != isSeen) handle.Object.IsActive = isSeen;
            if (!isSeen) continue;
            stage.view.PutOver(handle.Object, handle.Middle);
        }
    }
}
