/*
 * Shows one entry that CastList hands to Show, and turns presses on its buttons into calls to the
 * editor. The handlers are added once and read the current entry, so the row can be bound again at
 * will. The signs are worked out only in Show, so a change appears when the list is next filled;
 * the outline alone is checked in OnUpdate.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The row of something on the page: whether it is seen, acts and moves, and how to remove it.</summary>
public sealed class Dialogger_ActorDescriptor : Component
{
    /// <summary>What it is called, and at which depth it stands.</summary>
    [Required] public TextLabel actorID = null!, actorZord = null!;
    [Required] public SceneObject highlight = null!, multiSelectHighlight = null!, outline = null!;
    [Required] public Button isVisible = null!, isActive = null!, button_close = null!, delete = null!;
    [Required] public SceneObject indicator_Visible = null!, indicator_IsHidden = null!;
    [Required] public SceneObject indicator_IsActive = null!, indicator_IsInactive = null!;
    [Required] public SceneObject indicator_Tween = null!, indicator_Animation = null!;
    [Required] public SceneObject speechSign = null!, cameraSign = null!;

    /// <summary>
    /// Not set before the first Show, while OnUpdate may already ask for Actor.
    /// </summary>
    CastEntry entry = null!;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    /// <summary>The actor of the row, or null.</summary>
    public CutsceneActor? Actor => entry?.Thing as CutsceneActor;

    protected override void OnCreated()
    {
        isVisible.Clicked.Add(ToggleVisibility);
        isActive.Clicked.Add(ToggleActive);
        button_close.Clicked.Add(CloseClicked);
        // The button is active only on a row that shows a box, so the thing is there and the ID is
        // read from a box's line.
        delete.Clicked.Add(() => Editor.Properties_CallDeleteBox(entry.Thing!.Line.GetInt(BoxLine.ID)));
    }

    void ToggleVisibility()
    {
        // Boxes and actors are switched by different calls. The button can be pressed only for
        // these two, so what is not a box is an actor.
        if (entry.Thing is Dialogger_BoxController box) Editor.Properties_BoxVisibility(box);
        else Editor.Properties_ActorVisibility(Actor!);
        Editor.Select(entry.Thing!);
    }

    void ToggleActive()
    {
        Editor.Properties_ActorActive(Actor!);
        Editor.Select(Actor!);
    }

    /// <summary>Takes a sound off the page.</summary>
    void CloseClicked()
    {
        // The stored line tells which kind of sound this is, and each is cleared by its own key:
        // music by the number at 1, a sound by the number at 0 and the text at 1, the rest by the
        // text at 0.
        var sound = Dialogger_Command.Create(entry.storedComm);
        switch (sound.Command)
        {
            case "Music": Editor.Properties_ClearMusic(sound.GetInt(1)); break;
            case "Sound": Editor.Properties_ClearSound(sound.GetInt(0), sound.GetString(1)); break;
            default: Editor.Properties_ClearEngineSound(sound.GetString(0)); break;
        }
    }

    protected override void OnUpdate()
    {
        // Both sides may be null, and then a row without an actor must not be outlined.
        bool isUnderBar = Actor != null && Actor == Editor.transformActor;
        if (outline.IsActive != isUnderBar) outline.IsActive = isUnderBar;
    }

    public void Show(CastEntry shown)
    {
        // Has to precede RefreshIndicators, which takes everything from this field.
        entry = shown;
        actorID.Text = entry.Name;
        RefreshIndicators();
    }

    void RefreshIndicators()
    {
        var (thing, line) = (entry.Thing, entry.Thing?.Line);
        bool isBox = thing is Dialogger_BoxController, isCamera = line?.Command == "Camera";
        bool isSeen = thing != null && CastList.IsVisible(thing);
        actorZord.Text = Actor != null ? line!.GetString(ActorLine.Order) : "";
        (speechSign.IsActive, cameraSign.IsActive) = (isBox, isCamera);
        // Also decides the two signs after it: with a camera or a sound both stay off, otherwise
        // exactly one is on.
        isVisible.Interactable = Actor != null || isBox;
        (indicator_Visible.IsActive, indicator_IsHidden.IsActive) = (isVisible.Interactable && isSeen, isVisible.Interactable && !isSeen);
        isActive.Object.IsActive = !isBox && !isCamera;
        // For a sound the line is null, and null == 1 is false.
        bool acts = line?.GetInt(ActorLine.Active) == 1;
        (indicator_IsActive.IsActive, indicator_IsInactive.IsActive) = (Actor != null && acts, Actor != null && !acts);
        int motion = isCamera ? CameraLine.Motion : ActorLine.Motion;
        // Boxes and sounds never show this sign; for the others an ease of 0 turns it off.
        indicator_Tween.IsActive = !isBox && line != null && Motion.Read(line.GetString(motion)).Ease > 0;
        indicator_Animation.IsActive = Actor is { } actor && Editor.isActorAnimated(actor.ID);
        (button_close.Object.IsActive, delete.Object.IsActive) = (thing == null, isBox);
        // The main selection gets one highlight and the other selected things get the second,
        // never both. A sound gets neither, even while nothing is selected.
        bool isMain = thing != null && Editor.selectionList.Main == thing;
        (highlight.IsActive, multiSelectHighlight.IsActive) = (isMain, !isMain && thing != null && Editor.selectionList.Has(thing));
    }
}
