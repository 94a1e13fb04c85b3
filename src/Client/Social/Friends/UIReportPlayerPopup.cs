using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>Reports a player to the staff.</summary>
[Window("UI/ReportPlayerPopup")]
public sealed class UIReportPlayerPopup : UIWindow
{
    static readonly Color Idle = new(0.25f, 0.27f, 0.32f, 1), Picked = new(0.2f, 0.45f, 0.85f, 1);

    [Required] public TextLabel titleText = null!;
    [Required] public TextInput reasonInput = null!;
    /// <summary>What is tinted of the buttons of the categories, in the order of their numbers.</summary>
    public List<Image> categoryButtons = [];

    /// <summary>What the player has written about somebody when a key, a death or a journey closes the window.</summary>
    [PerVisit] static (string Name, string Reason) draft;

    string targetName = "";
    int selectedCategory;

    public static void OpenReportPanel(string name) => GameWindows.Open<UIReportPlayerPopup>()?.Setup(name);

    void Setup(string name)
    {
        if (targetName != name) reasonInput.Text = draft.Name == name ? draft.Reason : "";
        targetName = name;
        titleText.Text = "Report " + PlayerNames.Shown(name);
        SelectCategory(0);
        reasonInput.Activate();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Hold(Held.Keys);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        draft = (targetName, reasonInput.Text);
    }

    [Bindable]
    public void SelectCategory(int index)
    {
        selectedCategory = index;
        for (int i = 0; i < categoryButtons.Count; i++) categoryButtons[i].Color = i == index ? Picked : Idle;
    }

    [Bindable]
    public void Submit()
    {
        string reason = reasonInput.Text.Trim();
        if (reason == "")
        {
            UINotify.ShowError("Please enter a reason for the report.", 2);
            reasonInput.Activate();
            return;
        }
        Tellum.Instance?.sendRequest(new RequestCmd("report", ["", targetName, UIChatActions.Number(selectedCategory), reason]));
        Cancel();
    }

    [Bindable]
    public void Cancel()
    {
        reasonInput.Text = "";
        GameWindows.Close(Object);
    }
}
