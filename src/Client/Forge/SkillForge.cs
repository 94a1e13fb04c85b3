using Everglow.Editing;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Skills;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Forge;

/// <summary>
/// The editor for the skills of all classes, on three pages: the classes, their skills with a form, and the graph of a skill.
/// </summary>
[Window("UI/SkillForge", Access = Access.Developer, TakesKeys = true)]
public sealed partial class SkillForge : UIWindow
{
    const string Title = "Skill Forge";

    /// <summary>The pages: classes, skills and nodes.</summary>
    [Required] public SceneObject WC = null!, WS = null!, WN = null!;
    [Required] public SceneObject waiting = null!, askAgain = null!;
    [Required] public TextLabel waitingText = null!;

    /// <summary>It stays as it was left until the visit ends.</summary>
    public override bool KeepsWork => true;

    /// <summary>A colleague may have changed the map, which loads again then.</summary>
    public override bool OutlastsPlace => true;

    protected override void OnCreated()
    {
        drafts = new("skill", goWithWorld: true, Entity.mainPlayer?.Name ?? "");
        // Not only while it is shown, for answers may come later.
        CharacterClass.OnNodesLoaded.Add(onNodesLoaded);
        CharacterClass.OnSuccess.Add(OnSuccess);
        CharacterClass.OnErrorMessage.Add(DisplayMessage);
        // What is still being typed belongs to the draft, however the visit ends.
        Game.CleanUp.Add(FinishGraph);
        Host.Current.Quitting.Add(FinishGraph);
        PrepareClasses();
        PrepareSkills();
        PrepareGraph();
        if (CharacterClass.AllSkills != null) onNodesLoaded();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.OnCancel(StepBack);
        Hear(GameInput.Steering, static input => input.LeadThroughOneWindow());
        if (CharacterClass.AllSkills == null) AskForSkills();
    }

    /// <summary>Leads back page by page, and closes the window on the first one.</summary>
    void StepBack()
    {
        if (WN.IsActive) ReturnSkills();
        else if (WS.IsActive) ReturnClasses();
        else closeClick();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        CharacterClass.OnNodesLoaded.Remove(onNodesLoaded);
        CharacterClass.OnSuccess.Remove(OnSuccess);
        CharacterClass.OnErrorMessage.Remove(DisplayMessage);
        Game.CleanUp.Remove(FinishGraph);
        Host.Current.Quitting.Remove(FinishGraph);
    }

    [Bindable]
    public void AskForSkills()
    {
        ShowWaiting("The server is getting the skills ready", false);
        PendingRequests.Send(new RequestSkillForgeInit(), answer =>
        {
            if (answer is not ResponseSfInit) ShowWaiting("The server has sent no skills", true);
        });
    }

    void ShowWaiting(string text, bool canAskAgain)
    {
        (waiting.IsActive, libraryButton.IsActive, askAgain.IsActive) = (true, false, canAskAgain);
        waitingText.Text = text;
    }

    void onNodesLoaded()
    {
        (waiting.IsActive, libraryButton.IsActive) = (false, true);
        SetupClasses();
        Follow();
    }

    void ShowPage(SceneObject page)
    {
        foreach (var it in (ReadOnlySpan<SceneObject>)[WC, WS, WN]) it.IsActive = it == page;
    }

    static void DisplayMessage(string text) => UIMessageBox.Show(Title, text);
    static void DisplayConfirmation(string text, Action yes) => UIConfirmation.Ask(Title, text, "yes", yes, "no");

    /// <summary>Goes on, unless staff want to keep what they have not saved.</summary>
    void Leave(Action next)
    {
        if (!HasUnsavedChanges() || work is { IsAllSent: true })     // its draft stays until the server has it
        {
            next();
            return;
        }
        DisplayConfirmation("You have unsaved changes! Are you sure you want to exit?", () =>
        {
            Discard();
            next();
        });
    }

    public override void closeClick() => Leave(Hide);

    [Bindable]
    public void ReturnClasses() => Leave(() =>
    {
        SelectClass(SelectedClass);
        ShowPage(WC);
    });

    [Bindable]
    public void ShowSkillsTab()
    {
        editContext = EditContext.Library;
        SetupSkills(-1);
    }
}
