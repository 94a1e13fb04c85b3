using System.Numerics;
using Everglow.Editing;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>Lays handles over the stage: one on each actor and each text box, and a bar on the actor nearest to the pointer.</summary>
public sealed class StageHandles : Component
{
    [Required] public Template actorHandle = null!, boxHandle = null!;
    /// <summary>Moves the actor that it stands on, and turns him left and right.</summary>
    [Required] public UiRect transformGizmo = null!;
    [Required] public Button lookLeft = null!, lookRight = null!;
    /// <summary>Whether the bar is wanted.</summary>
    [Required] public SettingPair hasBar = null!;

    const float AboveHandle = 90;

    readonly List<Dialogger_EditorComponents_Actor> handles = [];
    readonly List<Dialogger_EditorComponents_Box> boxes = [];
    Dialogger_Manager? stage;
    /// <summary>That of the actor under the bar.</summary>
    Dialogger_EditorComponents_Actor? nearest;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnCreated()
    {
        lookLeft.Clicked.Add(() => Editor.Properties_ActorLookLeft(nearest!.Actor));
        lookRight.Clicked.Add(() => Editor.Properties_ActorLookRight(nearest!.Actor));
    }

    protected override void OnEnabled()
    {
        transformGizmo.Object.Get<StageDrag>()!.Thing = () => nearest?.Actor;
        Hear(Editor.Refreshed, Renew);
        Renew();
    }

    /// <summary>Gives handles to those who are new on the stage. They go with it.</summary>
    void Renew()
    {
        if (Editor.player.IsAssetLoadInProgress || Editor.IsSetup) return;
        if (stage != Editor.player) handles.Clear();
        stage = Editor.player;
        boxes.Clear();
        foreach (var box in stage.boxList) boxes.Add(box.Object.GetBelow<Dialogger_EditorComponents_Box>(true) ?? Make(box));
        foreach (var actor in stage.actorList)
            if (!actor.isBG && !handles.Exists(handle => handle.Actor == actor)) handles.Add(Make(actor));
    }

    Dialogger_EditorComponents_Box Make(Dialogger_BoxController box)
    {
        var handle = boxHandle.Instantiate(box.BoxBGTF).Get<Dialogger_EditorComponents_Box>()!;
        handle.Follow(box);
        return handle;
    }

    Dialogger_EditorComponents_Actor Make(CutsceneActor actor)
    {
        var overBoxes = stage!.view.Transform.Parent;
        var handle = actorHandle.Instantiate(overBoxes).Get<Dialogger_EditorComponents_Actor>()!;
        handle.Follow(actor);
        return handle;
    }

    protected override void OnLateUpdate()
    {
        if (stage != Editor.player) return;
        foreach (var handle in handles) handle.Place(stage!.view, boxes);
        UpdateTransformGizmo();
    }

    /// <summary>Whether the pointer is on a text box, its tools or an answer, which take the press themselves.</summary>
    bool IsOverWords()
    {
        var pointer = Rect.FromCorners(InputManager.MousePosition, InputManager.MousePosition);
        foreach (var it in boxes)
            if (IsOver((UiRect)it.Transform) || it.HasToolUnder(pointer)) return true;
        foreach (var answer in stage!.choices.buttonContainers)
            if (IsOver((UiRect)answer.Transform)) return true;
        return false;
        static bool IsOver(UiRect it) => it.Object.IsActiveInScene && it.Contains(InputManager.MousePosition);
    }

    /// <summary>Puts the bar over the actor nearest to the pointer. While something is dragged it stays with that.</summary>
    void UpdateTransformGizmo()
    {
        var room = (UiRect)Transform;
        bool isOver = room.ScreenToLocal(InputManager.MousePosition, out var pointer) && room.Area.Contains(pointer);
        if (!Editor.isDragging)
        {
            nearest = null;
            float least = IsOverWords() ? 0 : float.PositiveInfinity;            // 0: nobody is nearer
            foreach (var handle in handles)
            {
                float away = MathF.Abs(PlaceOf(handle).X - pointer.X);
                if (!handle.Object.IsActive || away >= least) continue;
                (nearest, least) = (handle, away);
            }
        }
        transformGizmo.Object.IsActive = hasBar.Value && isOver && nearest != null && Editor.selectionList.Main != Editor.player.cam;
        Editor.transformActor = transformGizmo.Object.IsActive ? nearest?.Actor : null;
        if (nearest is { } over) transformGizmo.Place = PlaceOf(over) + new Vector2(0, AboveHandle);
        Vector2 PlaceOf(Dialogger_EditorComponents_Actor handle) => room.ToLocal(((UiRect)handle.Object.Transform).ToWorld(default));
    }
}
