using Everglow.Story;

namespace Everglow.Films;

// Pages: which one is shown, new ones, and those that go.
public sealed partial class Dialogger_EditorManager
{
    public void TurnTo(int page)
    {
        Settle();
        Show(page);
    }

    void Show(int page)
    {
        pageNum = Math.Clamp(page, 0, Pages.Count - 1);
        while (IsJump(Pages, pageNum)) pageNum--;
        if (IsSetup) player.Rest();
        else if (pageNum < player.pageNumber) player.EndSoundsSince(pageNum);
        RefreshPage();
    }

    [Bindable] public void ReturnToSetup() => TurnTo(0);
    [Bindable] public void HomePage() => TurnTo(1);
    [Bindable] public void LastPage() => TurnTo(Pages.Count - 1);
    [Bindable] public void PreviousPage() => TurnTo(Math.Max(1, pageNum - 1));

    /// <summary>Goes on as the film does, along what the page leads to.</summary>
    [Bindable]
    public void NextPage()
    {
        Settle();
        string label = IsSetup || !player.respectRedirects ? "" : GoesTo;
        int page = label == "" ? PageBehind : player.PageOf(label);
        if (page < 0) Warn($"No page is called \"{label}\".");
        else TurnTo(page);
    }

    /// <summary>The next page by its number that shows something.</summary>
    int PageBehind => pageNum + (HasJump(pageNum) ? 2 : 1);

    /// <summary>Whether no page has a label yet to which something leads.</summary>
    public bool IsMissing(string label) => label != "" && player.PageOf(label) < 0;

    /// <summary>The first value of a command on the shown page, or nothing.</summary>
    public string ValueOf(string command) => ValueOf(Page, command);

    static string ValueOf(List<string> page, string command) =>
        Dialogger_Command.Create(page.ScrapeCommand(command)).GetString(0);

    /// <summary>Adds a page behind the shown one, on which everything stands as it does now.</summary>
    [Bindable]
    public void GeneratePage()
    {
        if (player.IsAssetLoadInProgress)
        {
            Warn(CastComes);
            return;
        }
        Settle();
        int added = PageBehind;
        Pages.Insert(added, []);
        history.Touch();
        Show(added);
        mustRecord = autoKeyEnabled;
    }

    [Bindable]
    public void DeletePage()
    {
        if (IsSetup)
        {
            Warn("You are trying to delete the setup page. We really shouldn't do that");
            return;
        }
        Settle();
        Pages.RemoveRange(pageNum, PageBehind - pageNum);
        history.Touch();
        Show(pageNum - 1);
    }
}
