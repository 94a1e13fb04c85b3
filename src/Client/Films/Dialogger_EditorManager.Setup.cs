using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Films;

// The first page: what the film is called. Lists of what it loads are components of their own.
public sealed partial class Dialogger_EditorManager
{
    [Required] public TextLabel nameDisplay = null!;
    [Required] public TextInput setupName = null!, setupDescription = null!, setupID = null!;
    /// <summary>What is shown on the first page only, and on all others only.</summary>
    public SceneObject[] partsOfSetup = [], partsOfPages = [];

    void PrepareSetup()
    {
        Refreshed.Add(FillSetupScreen);
        Settling.Add(FillSetupData);
        foreach (var field in (ReadOnlySpan<TextInput>)[setupName, setupDescription])
            field.Ended.Add(_ =>
            {
                if (field.WasCancelled) FillSetupScreen();
                else FillSetupData();
            });
    }

    void FillSetupScreen()
    {
        foreach (var part in partsOfSetup) part.IsActive = IsSetup;
        foreach (var part in partsOfPages) part.IsActive = !IsSetup;
        nameDisplay.Text = dData.cutsceneName is { Length: > 0 } name ? name : "New cutscene";
        setupID.Text = number;
        if (!setupName.IsEditing) setupName.Text = dData.cutsceneName ?? "";
        if (!setupDescription.IsEditing) setupDescription.Text = dData.cutsceneDescription ?? "";
    }

    void FillSetupData()
    {
        if ((dData.cutsceneName ?? "", dData.cutsceneDescription ?? "") == (setupName.Text, setupDescription.Text)) return;
        (dData.cutsceneName, dData.cutsceneDescription) = (setupName.Text, setupDescription.Text);
        history.Touch();
        FillSetupScreen();
    }
}
