using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Films;

/// <summary>The lines of the page as they are written, to read, to add and to remove.</summary>
public sealed class CommandsWindow : Component
{
    [Required] public RowList list = null!;
    [Required] public SceneObject warning = null!;
    [Required] public TextInput whole = null!, command = null!;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnEnabled()
    {
        Hear(Editor.Refreshed, Fill);
        Fill();
    }

    void Fill()
    {
        warning.IsActive = Editor.IsSetup;
        whole.SetSilently(Shown(string.Join(';', Editor.Page)));
        list.Show(Editor.Page.FindAll(static line => line != ""), static (row, line) => row.Get<TextInput>()!.SetSilently(Shown(line)));
    }

    /// <summary>A field shows one line, so it names the breaks within it.</summary>
    static string Shown(string line) => line.Replace("\n", @"\n");

    string Typed => command.Text.Trim().Replace(@"\n", "\n");

    /// <summary>Adds the typed line to the page.</summary>
    [Bindable]
    public void Add()
    {
        if (Typed is { Length: > 0 } line) Editor.Rewrite(page => page.WriteWord(line));
    }

    /// <summary>Removes all lines with the typed text.</summary>
    [Bindable]
    public void Remove()
    {
        if (Typed is { Length: > 0 } text)
            Editor.Rewrite(page => page.RemoveAll(line => line.Contains(text, StringComparison.Ordinal)));
    }
}
