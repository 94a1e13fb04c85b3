using Everglow.Story;

namespace Everglow.Films;

// Where pages lead. A jump stands on a page of its own behind the one that it belongs to, for the film never shows a page that jumps.
public sealed partial class Dialogger_EditorManager
{
    const string Jump = "Redirect";

    /// <summary>The label to which the shown page leads, or nothing.</summary>
    public string GoesTo => ValueOf(Jump) is { Length: > 0 } own ? own : HasJump(pageNum) ? ValueOf(Pages[pageNum + 1], Jump) : "";

    /// <summary>Whether there is nothing on a page but a jump, which belongs to the page before.</summary>
    static bool IsJump(List<List<string>> pages, int page) =>
        page > 1 && page < pages.Count && pages[page].CheckConflictingCommands(Jump) && pages[page].TrueForAll(PageLines.Of(Jump));

    bool HasJump(int page) => page > 0 && IsJump(Pages, page + 1);

    /// <summary>Lets the film go on elsewhere after the shown page; without a label, at the next page.</summary>
    public void LeadTo(string label) => Rewrite(page =>
    {
        bool isOwn = page.CheckConflictingCommands(Jump);
        page.DeleteConflictingCommands(Jump);
        if (HasJump(pageNum)) Pages.RemoveAt(pageNum + 1);
        if (label == "") return;
        if (isOwn) page.WriteCommand(Jump, label);
        else Pages.Insert(pageNum + 1, [Dialogger_Command.Of(Jump, label).ToString()]);
    });

    /// <summary>Lets a page that shows something lead on after it was seen.</summary>
    void PutJumpBehind()
    {
        if (IsSetup || Page.ScrapeCommand(Jump) is not { Length: > 0 } jump) return;
        var label = PageLines.Of("Label");
        if (Page.TrueForAll(line => line == "" || line == jump || label(line))) return;
        Page.DeleteConflictingCommands(Jump);
        if (HasJump(pageNum)) Pages.RemoveAt(pageNum + 1);
        Pages.Insert(pageNum + 1, [jump]);
    }

    /// <summary>Leaves only the jump on pages that repeat the speech before them, as the films of the world have them.</summary>
    static void BareJumps(List<List<string>> pages)
    {
        var (jump, box) = (PageLines.Of(Jump), PageLines.Of("Box"));
        for (int i = 2; i < pages.Count; i++)
            if (pages[i].Exists(jump) && pages[i].TrueForAll(line => jump(line) || box(line) && pages[i - 1].Contains(line)))
                pages[i].RemoveAll(box);
    }
}
