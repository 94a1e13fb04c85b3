using Everglow.Editing;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Films;

/// <summary>All pages as a line, the buttons that turn them, and those that copy one.</summary>
public sealed class PageBar : Component
{
    static readonly Color included = Color.Parse("#00FF00");

    [Required] public TextLabel pageDisplay = null!;
    [Required] public Slider timeline = null!;
    [Required] public TextInput goToField = null!;
    [Required] public Button first = null!, back = null!, next = null!, end = null!, goTo = null!;
    public Button[] copies = [], pastes = [];
    /// <summary>What a pasted page brings with it, in the order of <see cref="Dialogger_EditorManager.CopyTypes"/>.</summary>
    public Button[] copyTypes = [];

    Dialogger_EditorManager editor = null!;

    protected override void OnStart()
    {
        editor = Dialogger_EditorManager.Instance!;
        Hear(editor.Refreshed, Show);
        Hear(timeline.Changed, page => editor.TurnTo((int)page));
        Hear(goToField.Submitted, _ => GoToFrame());
        Hear(goTo.Clicked, GoToFrame);
        for (int i = 0; i < pastes.Length; i++)
        {
            int slot = i;
            Hear(copies[i].Clicked, () => editor.CopyToSlot(slot));
            Hear(pastes[i].Clicked, () => editor.PasteFromSlot(slot));
        }
        for (int i = 0; i < copyTypes.Length; i++)
        {
            string setting = Dialogger_EditorManager.CopyTypes[i].Setting;
            Hear(copyTypes[i].Clicked, () =>
            {
                Store.SetInt(setting, IsIncluded(setting) ? 1 : 0);
                RefreshCopyTypes();
            });
        }
        Show();
    }

    static bool IsIncluded(string setting) => Store.GetInt(setting) != 1;

    void GoToFrame()
    {
        int page = -1;
        if (FieldValue.Read(goToField.Text, ref page) && page >= 0 && page < editor.Pages.Count) editor.TurnTo(page);
        goToField.Text = "";
    }

    void Show()
    {
        int page = editor.pageNum, last = editor.Pages.Count - 1;
        pageDisplay.Text = $"{page} / {last}";
        timeline.Max = last;
        timeline.SetSilently(page);
        RefreshNavigationButtons(page, last);
        RefreshCopyTypes();
    }

    void RefreshNavigationButtons(int page, int last)
    {
        goTo.Interactable = last > 0;
        (first.Interactable, back.Interactable) = (last > 0 && page != 1, page > 1);
        (next.Interactable, end.Interactable) = (page < last, last > 1 && page < last);
        for (int i = 0; i < pastes.Length; i++)
            (copies[i].Interactable, pastes[i].Interactable) = (!editor.IsSetup, !editor.IsSetup && editor.HasCopy(i));
    }

    void RefreshCopyTypes()
    {
        for (int i = 0; i < copyTypes.Length; i++)
        {
            bool isIncluded = IsIncluded(Dialogger_EditorManager.CopyTypes[i].Setting);
            copyTypes[i].Object.Find("Sign")!.Get<Image>()!.Color = isIncluded ? included : Color.White;
        }
    }
}
