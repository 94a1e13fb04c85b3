using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>Lies over a text box of the stage: to type its speech there, to move it, and to choose its lead.</summary>
public sealed class Dialogger_EditorComponents_Box : Component
{
    /// <summary>How far the tools stand from the box, and from which height on they stand below it, out of the black bar.</summary>
    const float Gap = 20, Highest = 380;

    static readonly Color chosen = Color.Parse("#00FF00");

    [Required] public Button open = null!, leadPlace = null!, leadType = null!, keyArrow = null!, GetBackButton = null!;
    [Required] public StageDrag move = null!;
    [Required] public TextInput builtInputField = null!;
    /// <summary>Shown while the box is selected.</summary>
    [Required] public SceneObject border = null!, tools = null!;
    /// <summary>Shown while the place of the lead is chosen, and its kind.</summary>
    [Required] public SceneObject arrowsDucking = null!, arrowTypeParent = null!;
    /// <summary>The places of the lead, in their order, and none at last.</summary>
    public List<Button> slots = [];
    public List<Button> types = [];

    Dialogger_BoxController box = null!;
    readonly List<UiRect> buttons = [];

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    public void Follow(Dialogger_BoxController it)
    {
        box = it;
        border.Transform.SetParent(box.BoxBGTF, false);      // behind the words and the nameplate
        border.Transform.Index = 0;
        Show();
    }

    /// <summary>Whether something on the screen would cover a tool.</summary>
    public bool HasToolUnder(Rect area)
    {
        if (!tools.IsActive) return false;
        foreach (var button in buttons)
            if (button.Object.IsActiveInScene && button.AreaOnScreen().Overlaps(area)) return true;
        return false;
    }

    protected override void OnCreated()
    {
        foreach (var button in (IEnumerable<Component>)[move, leadPlace, leadType, keyArrow, GetBackButton, .. types, .. slots])
            buttons.Add((UiRect)button.Transform);
        move.Thing = () => box;
        open.Clicked.Add(CallShowBoxWindow);
        builtInputField.Ended.Add(_ => ApplyBuiltInputField());
        GetBackButton.Clicked.Add(builtInputField.Deactivate);
        keyArrow.Clicked.Add(() => Editor.Keyframe_Object(box));
        leadPlace.Clicked.Add(ToggleArrowPlaces);
        leadType.Clicked.Add(ToggleArrowTypes);
        for (int i = 0; i < slots.Count; i++)
        {
            int place = i == slots.Count - 1 ? -1 : i + 1;
            slots[i].Clicked.Add(() => CallArrow(place));
        }
        for (int i = 0; i < types.Count; i++)
        {
            int type = i;
            types[i].Clicked.Add(() => CallArrowType(type));
        }
    }

    protected override void OnEnabled()
    {
        Hear(Editor.selectionList.Changed, _ => Show());
        Hear(Editor.Edited, _ => PlaceTools());
        if (box != null) Show();
    }

    void Show()
    {
        bool isSelected = Editor.selectionList.Main == box;
        border.IsActive = tools.IsActive = isSelected;
        if (!isSelected) arrowsDucking.IsActive = arrowTypeParent.IsActive = false;
        PlaceTools();
    }

    void PlaceTools()
    {
        var rect = (UiRect)tools.Transform;
        float height = box.BoxBGTF.SizeDelta.Y, top = box.Line.GetFloat(BoxLine.Y) + height * box.Line.GetFloat(BoxLine.Scale) / 2;
        rect.Place = new(0, top < Highest ? Gap : -height - Gap - rect.SizeDelta.Y);
    }

    /// <summary>Opens the box for its speech, where it stands.</summary>
    void CallShowBoxWindow()
    {
        Editor.Select(box);
        builtInputField.SetSilently(box.Line.GetString(BoxLine.Text));
        builtInputField.Object.IsActive = GetBackButton.Object.IsActive = true;
        builtInputField.Activate();
    }

    void ApplyBuiltInputField()
    {
        if (!builtInputField.WasCancelled && builtInputField.Text != box.Line.GetString(BoxLine.Text))
            Editor.Properties_SetBodyText(box, builtInputField.Text);
        builtInputField.Object.IsActive = GetBackButton.Object.IsActive = false;
    }

    void ToggleArrowPlaces() => (arrowsDucking.IsActive, arrowTypeParent.IsActive) = (!arrowsDucking.IsActive, false);

    void ToggleArrowTypes()
    {
        (arrowsDucking.IsActive, arrowTypeParent.IsActive) = (false, !arrowTypeParent.IsActive);
        UpdateArrowTypeColors();
    }

    void CallArrow(int place)
    {
        Editor.Set(box, BoxLine.Lead, $"{place}");
        arrowsDucking.IsActive = false;
    }

    void CallArrowType(int type)
    {
        Editor.Set(box, BoxLine.LeadStyle, $"{type}");
        UpdateArrowTypeColors();
    }

    void UpdateArrowTypeColors()
    {
        for (int i = 0; i < types.Count; i++)
            types[i].Object.Find("Sign")!.Get<Image>()!.Color = i == box.Line.GetInt(BoxLine.LeadStyle) ? chosen : Color.White;
    }
}
