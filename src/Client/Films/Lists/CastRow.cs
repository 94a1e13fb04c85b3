/*
 * Draws one entry of the cast and passes its buttons on to the editor. Show binds the row to an
 * entry and sets its texts and signs from the line of the thing. The buttons are wired once, in
 * OnCreated, and act on whichever entry was shown last. Only the outline is followed in OnUpdate.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The row of something on the page: whether it is seen, acts and moves, and how to remove it.</summary>
public sealed class CastRow : Component
{
    [Required] public TextLabel label = null!, order = null!;
    [Required] public SceneObject highlight = null!, multiSelectHighlight = null!, outline = null!;
    [Required] public Button visible = null!, active = null!, remove = null!, delete = null!;
    [Required] public SceneObject isVisible = null!, isHidden = null!, isActive = null!, isInactive = null!, moves = null!, plays = null!;
    [Required] public SceneObject speechSign = null!, cameraSign = null!;

    /// <summary>
    /// Null until the first Show, which is why Actor asks with a question mark.
    /// </summary>
    CastEntry entry = null!;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    /// <summary>The actor of the row, or null.</summary>
    public CutsceneActor? Actor => entry?.Thing as CutsceneActor;

    protected override void OnCreated()
    {
        visible.Clicked.Add(() => Toggle(Actor != null ? ActorLine.Visible : BoxLine.Visible));
        active.Clicked.Add(() => Toggle(ActorLine.Active));
        remove.Clicked.Add(CloseClicked);
        // Show leaves this button active for boxes only, so there is a thing, and its line has a
        // box's ID.
        delete.Clicked.Add(() => Editor.Properties_CallDeleteBox(entry.Thing!.Line.GetInt(BoxLine.ID)));
    }

    void Toggle(int value)
    {
        // Flips the stored flag: 1 becomes "0", and any other number becomes "1".
        Editor.Set(entry.Thing!, value, entry.Thing!.Line.GetInt(value) == 1 ? "0" : "1");
        Editor.Select(entry.Thing);
    }

    protected override void OnUpdate()
    {
        // Without the null test, a row that has no actor would be outlined whenever no actor is
        // being transformed.
        bool isUnderBar = Actor != null && Actor == Editor.transformActor;
        if (outline.IsActive != isUnderBar) outline.IsActive = isUnderBar;
    }

    /// <summary>Takes a sound off the page.</summary>
    void CloseClicked()
    {
        var sound = Dialogger_Command.Create(entry.Line);
        if (sound.Command == "Music") Editor.Properties_ClearMusic(sound.GetInt(1));
        else if (sound.Command == "Sound") Editor.Properties_ClearSound(sound.GetInt(0), sound.GetString(1));
        else Editor.Properties_ClearEngineSound(sound.GetString(0));
    }

    public void Show(CastEntry shown)
    {
        // Must come first, since Actor reads it below.
        entry = shown;
        // A sound has no thing, so its line is null here and the comparisons with it below give
        // false.
        var (thing, line) = (shown.Thing, shown.Thing?.Line);
        bool isBox = thing is Dialogger_BoxController, isCamera = line?.Command == "Camera";
        bool isSeen = thing != null && CastList.IsVisible(thing);
        // Tried in this order, only a sound is left for the last case.
        label.Text = Actor?.theyveGotANameForYou ?? (isCamera ? "Camera" : isBox ? BoxWindow.NameOf(line!) : CastList.SoundOf(shown.Line)!);
        order.Text = Actor != null ? line!.GetString(ActorLine.Order) : "";
        (speechSign.IsActive, cameraSign.IsActive) = (isBox, isCamera);
        // The camera and sounds have no visibility to switch, so neither of the two eye signs is
        // shown for them.
        visible.Interactable = Actor != null || isBox;
        (isVisible.IsActive, isHidden.IsActive) = (visible.Interactable && isSeen, visible.Interactable && !isSeen);
        active.Object.IsActive = !isBox && !isCamera;
        bool acts = line?.GetInt(ActorLine.Active) == 1;
        (isActive.IsActive, isInactive.IsActive) = (Actor != null && acts, Actor != null && !acts);
        // The camera keeps its motion at another index than actors do. The sign needs an ease
        // above 0.
        moves.IsActive = !isBox && line != null && Motion.Read(line.GetString(isCamera ? CameraLine.Motion : ActorLine.Motion)).Ease > 0;
        plays.IsActive = Actor is { } actor && Editor.Page.Exists(PageLines.Of("Actor", actor.ID));
        (remove.Object.IsActive, delete.Object.IsActive) = (thing == null, isBox);
        // Without the null test, a sound would count as selected while nothing is. The two
        // highlights exclude each other.
        bool isMain = thing != null && Editor.Selected.Main == thing;
        (highlight.IsActive, multiSelectHighlight.IsActive) = (isMain, !isMain && thing != null && Editor.Selected.Has(thing));
    }
}
