using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Forge;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Films;

/// <summary>A column of what the film loads.</summary>
public sealed class SetupList : Component
{
    /// <summary>The kinds of things that it lists, as their lines call them.</summary>
    public List<string> kinds = [];
    [Required] public RowList list = null!;
    /// <summary>Says what belongs here while there is nothing.</summary>
    [Required] public SceneObject empty = null!;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnEnabled()
    {
        Hear(Editor.Refreshed, ActorDescriptorSetup);
        ActorDescriptorSetup();
    }

    void ActorDescriptorSetup()
    {
        var lines = Editor.Pages[0].FindAll(line =>
            Dialogger_Command.Create(line) is { Command: "Load" } load && kinds.Contains(load.GetString(2)));
        list.Show(lines, static (row, line) => row.Get<SetupRow>()!.Show(line));
        empty.IsActive = lines.Count == 0;
    }
}

/// <summary>The row of something that the film loads.</summary>
public sealed class SetupRow : Component
{
    [Required] public TextLabel label = null!;
    [Required] public Button remove = null!;

    string line = "";

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnCreated() => remove.Clicked.Add(OpenDeleteActor);

    void OpenDeleteActor() =>
        Editor.Ask($"Remove {Util.PlainName(label.Text)}?", "It goes from every page of the cutscene.", () => Editor.Delete_Actor(line));

    public void Show(string load)
    {
        line = load;
        var it = Dialogger_Command.Create(load);
        string link = it.GetString(1) is "" ? it.GetString(2) : it.GetString(1);
        string? name = NameOf(it);
        // What does not load stays in the film, until staff remove it.
        bool isMissing = name == null && !Editor.player.IsAssetLoadInProgress;
        label.Text = name ?? (isMissing ? $"{link}: not found" : link);
        label.Color = isMissing ? SkillForgeTheme.Instance.amber : SkillForgeTheme.Instance.textPrimary;
    }

    /// <summary>What it is called now that it has loaded, or null.</summary>
    static string? NameOf(Dialogger_Command load) => load.GetString(2) switch
    {
        "music" => Music.Instance?.Tracks.GetValueOrDefault(load.GetInt(0))?.name,
        "sfx" => load.GetString(1),
        _ => Editor.player.GetActorFromID(load.GetInt(0))?.Object.Name,
    };
}
