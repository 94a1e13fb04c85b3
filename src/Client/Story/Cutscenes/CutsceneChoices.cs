using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Story;

/// <summary>The choices on a page of a cutscene, up to three. Each leads to a page with its label.</summary>
public sealed class CutsceneChoices : Component
{
    internal const int Colors = 10;
    const int First = 0, Targets = 3, Styles = 6, Column = 9, Icons = 13, Description = 16;

    /// <summary>The place of each choice, with one button for each style.</summary>
    public SceneObject[] buttonContainers = [];
    [Required] public SceneObject optionVLG = null!, optionHLG = null!, buttonDesc = null!, fresh = null!;
    [Required] public TextLabel buttonDescText = null!;
    [Required] public UIDefaultButton first = null!;

    readonly List<Dialogger_OptionButton> buttons = [];
    /// <summary>The labels to which the choices lead.</summary>
    string[] buttonBuffer = [];

    /// <summary>Raised with the label of the page that was chosen.</summary>
    public Signal<string> Chosen { get; } = new();
    public bool optionsShown => first.Object.IsActive;

    protected override void OnCreated()
    {
        for (int i = 0; i < buttonContainers.Length; i++)
        {
            int choice = i;
            var styles = new List<Dialogger_OptionButton>();
            buttonContainers[i].GetAllBelow(styles, true);
            foreach (var style in styles) style.button.Clicked.Add(() => PressedOption(choice));
        }
    }

    void PressedOption(int op)
    {
        if (optionsShown && op < buttonBuffer.Length) Chosen.Raise(buttonBuffer[op]);
    }

    /// <summary>The labels to which a line with answers leads.</summary>
    internal static IEnumerable<string> LabelsOf(Dialogger_Command line) =>
        Enumerable.Range(0, Targets).Where(i => line.GetString(First + i) != "").Select(i => line.GetString(Targets + i));

    internal void ShowOptions(Dialogger_Command line)
    {
        bool isColumn = line.GetInt(Column) > 0, hasColors = line.GetString(Colors) != "";
        var place = isColumn ? optionVLG : optionHLG;
        buttonBuffer = [line.GetString(Targets), line.GetString(Targets + 1), line.GetString(Targets + 2)];
        buttons.Clear();
        for (int i = 0; i < buttonContainers.Length; i++)
        {
            var (container, text) = (buttonContainers[i], StringReplace.Replace(line.GetString(First + i)));
            container.IsActive = text != "";
            if (text == "") continue;
            container.Transform.SetParent(place.Transform, false);
            container.Transform.Index = i;
            var styles = new List<Dialogger_OptionButton>();
            container.GetAllBelow(styles, true);
            Log.Debug($"button container {i} has {styles.Count} children, style{i + 1} is {line.GetInt(Styles + i)}");
            foreach (var style in styles) style.Object.IsActive = false;
            var shown = styles[Math.Clamp(line.GetInt(Styles + i), 0, styles.Count - 1)];
            shown.SetButtonText(text);
            if (hasColors)
            {
                shown.SetButtonColor(line.GetColor(Colors + i, Color.White));
                shown.SetIcon(line.GetInt(Icons + i));
            }
            shown.Object.IsActive = true;
            buttons.Add(shown);
        }
        Log.Debug($"There are {buttons.Count} buttons in the list");
        if (buttons.Count == 0) return;
        Link(isColumn);
        buttonDescText.Text = StringReplace.Replace(line.GetString(Description));
        buttonDesc.IsActive = buttonDescText.Text != "";
        fresh.IsActive = true;
        first.defaultButton = buttons[0].button;
        first.Object.IsActive = true;
    }

    /// <summary>A key that goes on at once was meant for the page before, unless the player has selected another answer.</summary>
    protected override void OnUpdate()
    {
        if (!optionsShown || !fresh.IsActive || first.defaultButton is not { } usual) return;
        if (UiEvents.Selected == null) first.SelectDefault();          // a click on the cover has selected nothing
        if (UiEvents.Selected == usual.Object) Cutscenes.GoOnPressed();
    }

    /// <summary>From the last one keys lead to the first one again.</summary>
    void Link(bool isColumn)
    {
        for (int i = 0; i < buttons.Count; i++)
        {
            Button it = buttons[i].button, before = buttons[(i + buttons.Count - 1) % buttons.Count].button,
                after = buttons[(i + 1) % buttons.Count].button;
            (it.Up, it.Down) = isColumn ? (before, after) : (null, null);
            (it.Left, it.Right) = isColumn ? (null, null) : (before, after);
        }
    }

    /// <summary>Takes the colours and icons away that earlier answers have left.</summary>
    internal void Clean()
    {
        var all = new List<Dialogger_OptionButton>();
        Object.GetAllBelow(all, true);
        foreach (var button in all) button.Clean();
    }

    public void HideOptions()
    {
        first.Object.IsActive = buttonDesc.IsActive = false;
        foreach (var container in buttonContainers) container.IsActive = false;
    }
}
