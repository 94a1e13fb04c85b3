using Everglow.Editing;
using Everglow.Forge;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The answers that end a page, and where each of them leads.</summary>
public sealed class AnswersWindow : Component
{
    // The places of the values in the command; three of a kind stand together.
    const int Targets = 3, Styles = 6, Column = 9, Colors = 10, Icons = 13, Description = 16;

    /// <summary>One for each answer. Its look has a style, a colour and an icon.</summary>
    public List<PropertyRow> texts = [], targets = [], looks = [];
    [Required] public PropertyRow textdesc = null!, buttonArrangement = null!;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnCreated()
    {
        foreach (var row in (IEnumerable<PropertyRow>)[.. texts, .. targets, .. looks, textdesc, buttonArrangement]) row.Edited.Add(Set);
    }

    protected override void OnEnabled()
    {
        Hear(Editor.Refreshed, Fill);
        Fill();
    }

    [Bindable] public void Clear() => Editor.Put("Buttons");

    void Set()
    {
        var rows = texts.Concat(targets).Select(static row => row.Text);
        Editor.Put("Buttons", [.. rows, .. Looks(0), buttonArrangement.Text, .. Looks(1), .. Looks(2), textdesc.Text]);
        if (targets.Find(static row => Editor.IsMissing(row.Text)) is { } nowhere)
            Editor.Tell($"No page has the label \"{nowhere.Text}\" yet.");
    }

    IEnumerable<string> Looks(int value) => looks.Select(look => look[value]);

    void Fill()
    {
        var line = Dialogger_Command.Create(Editor.IsSetup ? "" : Editor.Page.ScrapeCommand("Buttons"));
        var theme = SkillForgeTheme.Instance;
        for (int i = 0; i < texts.Count; i++)
        {
            texts[i].Show(line.GetString(i));
            targets[i].Show(line.GetString(Targets + i));
            looks[i].Show(line.GetString(Styles + i), line.GetString(Colors + i), line.GetString(Icons + i));
            // The film stands still where an answer leads nowhere.
            targets[i].fields[0].Label!.Color = Editor.IsMissing(targets[i].Text) ? theme.dangerText : theme.textPrimary;
        }
        buttonArrangement.Show(line.Params.Count > 0 ? line.GetString(Column) : "1");
        textdesc.Show(line.GetString(Description));
    }
}
