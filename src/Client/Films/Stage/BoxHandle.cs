using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>Lies over a text box of the stage: to type its speech there, to move it, and to choose where its lead points.</summary>
public sealed class BoxHandle : Component
{
    /// <summary>How far the tools stand from the box, and from which height on they stand below it, out of the black bar.</summary>
    const float Gap = 20, Highest = 380;

    [Required] public Button open = null!, leadPlace = null!, keyframe = null!, done = null!;
    [Required] public StageDrag move = null!;
    [Required] public TextInput field = null!;
    /// <summary>Shown while the box is selected, and while its lead is chosen.</summary>
    [Required] public SceneObject border = null!, tools = null!, places = null!;
    /// <summary>The places of the lead, in their order, and none at last.</summary>
    public List<Button> slots = [];

    Dialogger_BoxController box = null!;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    public void Follow(Dialogger_BoxController it)
    {
        box = it;
        Show();
    }

    protected override void OnCreated()
    {
        move.Thing = () => box;
        open.Clicked.Add(Type);
        field.Ended.Add(_ => Apply());
        done.Clicked.Add(Close);
        keyframe.Clicked.Add(() => Editor.Keyframe(box));
        leadPlace.Clicked.Add(() => places.IsActive = !places.IsActive);
        for (int i = 0; i < slots.Count; i++)
        {
            int place = i == slots.Count - 1 ? -1 : i;
            slots[i].Clicked.Add(() => PointFrom(place));
        }
    }

    protected override void OnEnabled()
    {
        Hear(Editor.Selected.Changed, _ => Show());
        Hear(Editor.Edited, _ => PlaceTools());
        if (box != null) Show();
    }

    void Show()
    {
        bool isSelected = Editor.Selected.Main == box;
        border.IsActive = tools.IsActive = isSelected;
        places.IsActive &= isSelected;
        PlaceTools();
    }

    void PlaceTools()
    {
        var rect = (UiRect)tools.Transform;
        float height = box.BoxBGTF.SizeDelta.Y, top = box.Line.GetFloat(BoxLine.Y) + height * box.Line.GetFloat(BoxLine.Scale) / 2;
        rect.Place = new(0, top < Highest ? Gap : -height - Gap - rect.SizeDelta.Y);
    }

    void Type()
    {
        Editor.Select(box);
        field.SetSilently(box.Line.GetString(BoxLine.Text));
        field.Object.IsActive = done.Object.IsActive = true;
        field.Activate();
    }

    void Apply()
    {
        if (!field.WasCancelled && field.Text != box.Line.GetString(BoxLine.Text)) Editor.Set(box, BoxLine.Text, field.Text);
        field.Object.IsActive = done.Object.IsActive = false;
    }

    void Close()
    {
        field.Deactivate();
        places.IsActive = done.Object.IsActive = false;
    }

    /// <param name="place">Where the lead begins; -1 for no lead.</param>
    void PointFrom(int place)
    {
        Editor.Change(box, box.Line.With(BoxLine.Lead, $"{place}").With(BoxLine.LeadStyle, $"{Math.Max(place, 0)}"));
        places.IsActive = false;
    }
}
