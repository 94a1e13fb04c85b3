/*
 * Builds the rows from the editor's stage and page: the camera, then boxes and actors, then the
 * sounds unless in setup. Signals from the editor only mark the list as stale, and the next
 * OnUpdate fills it before it looks at the keys. Clicks and keys go to the editor as a selection,
 * and a changed selection scrolls the list.
 */
using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Films;

/// <summary>Something on the page: a thing on the stage, or else a sound.</summary>
/// <param name="storedComm">The line of the sound.</param>
public sealed record CastEntry(string Name, IStaged? Thing, string storedComm = "");

/// <summary>The list of all that is on the page. W and S lead through what stands on the stage.</summary>
public sealed class CastList : Component
{
    [Required] public RowList list = null!;
    /// <summary>Says what to do while the stage is empty.</summary>
    [Required] public SceneObject nobody = null!;
    [Required] public PropertyWindows windows = null!;

    List<CastEntry> entries = [];
    /// <summary>
    /// Several changes between two updates thus cost a single Fill.
    /// </summary>
    bool isStale;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    protected override void OnEnabled()
    {
        Hear(Editor.Refreshed, () => isStale = true);
        Hear(Editor.Edited, _ => isStale = true);
        Hear(Editor.order.Edited, () => isStale = true);
        Hear(Editor.selectionList.Changed, ScrollTo);
        Hear(list.Pressed, OpenActorMenu);
        // Changes made while this was disabled may not have been heard, so the list is filled
        // anew.
        isStale = true;
    }

    void OpenActorMenu(int index)
    {
        var entry = entries[index];
        // A sound has no thing to select, so its window opens instead; music lines are left alone.
        if (entry.Thing != null) Editor.UserClickedOnActor(entry.Thing);
        else if (!entry.storedComm.StartsWith("Music", StringComparison.Ordinal)) windows.OpenSoundWindow(entry.storedComm);
    }

    void ScrollTo(IStaged? thing)
    {
        isStale = true;
        if (thing != null) list.ScrollTo(entries.FindIndex(entry => entry.Thing == thing));
    }

    protected override void OnUpdate()
    {
        if (isStale) Fill();
        // With a modifier held, such as Ctrl+S, the letters do not move the selection.
        if (Editor.blockArrowKeys || Devices.Keyboard.Modifiers != Modifiers.None) return;
        if (Devices.Keyboard[Key.W].WentDown) Walk(-1);
        if (Devices.Keyboard[Key.S].WentDown) Walk(1);
    }

    void Walk(int by)
    {
        var things = entries.FindAll(static entry => entry.Thing != null);
        if (things.Count == 0) return;
        int at = things.FindIndex(static entry => entry.Thing == Editor.selectionList.Main);
        // With nothing selected the index is -1, which becomes 0 for W and stays -1 for S, so of 4
        // things W picks the last, (0 - 1 + 4) % 4 = 3, and S the first, (-1 + 1 + 4) % 4 = 0.
        // Adding the count keeps the sum from going below zero, so both ends wrap round.
        Editor.Select(things[(Math.Max(at, by < 0 ? 0 : -1) + by + things.Count) % things.Count].Thing!);
    }

    void Fill()
    {
        isStale = false;
        var stage = Editor.player;
        var things = BoxDescriptors().Concat(ActorDescriptors());
        // The sort is stable, so the seen and the unseen each keep their order, boxes before
        // actors.
        if (Editor.order.Whole == 0) things = ReorderDescriptorsInHierarchy(things);
        // The camera is put in after the sort and so stays on top.
        entries = [new("Camera", stage.cam), .. things, .. SoundDescriptors()];
        list.Show(entries, static (row, entry) => row.Get<Dialogger_ActorDescriptor>()!.Show(entry));
        nobody.Get<TextLabel>()!.Text = stage.actorList.Count > 0
            ? "Nobody is shown yet: open an eye on the left" : "Nobody is there yet: add people under Setup";
        // The hint gives way to loading, to a visible actor or box, and to shown options. The
        // camera does not count as somebody.
        nobody.IsActive = !stage.IsAssetLoadInProgress && !stage.actorList.Any(IsVisible) && !stage.boxList.Any(IsVisible)
            && !stage.choices.optionsShown;
    }

    /// <summary>Those who are seen come first.</summary>
    static IEnumerable<CastEntry> ReorderDescriptorsInHierarchy(IEnumerable<CastEntry> things) =>
        things.OrderByDescending(static entry => IsVisible(entry.Thing!));

    static IEnumerable<CastEntry> BoxDescriptors() =>
        Editor.player.boxList.Select(static box => new CastEntry(Editor.GetBoxNamePlateNameFromID(box.ID), box));

    static IEnumerable<CastEntry> ActorDescriptors() =>
        Editor.player.actorList.Select(static actor => new CastEntry(actor.theyveGotANameForYou, actor));

    static IEnumerable<CastEntry> SoundDescriptors()
    {
        if (Editor.IsSetup) yield break;
        foreach (string line in Editor.Page)
            if (SoundOf(line) is { } name) yield return new(name, null, line);
    }

    /// <summary>
    /// The flag has its own index in each kind of line. What is not an actor is read as a box, so
    /// the rows disregard the answer for the camera.
    /// </summary>
    public static bool IsVisible(IStaged thing) => thing.Line.GetInt(thing is CutsceneActor ? ActorLine.Visible : BoxLine.Visible) == 1;

    /// <summary>What a line plays or stops, in words; null if it is no sound.</summary>
    static string? SoundOf(string line)
    {
        var sound = Dialogger_Command.Create(line);
        return sound.Command switch
        {
            "Music" => $"MU {Music.Instance?.Tracks.GetValueOrDefault(sound.GetInt(1))?.name} {sound.GetString(0)}",
            "Sound" => $"SF {sound.GetString(1)} {sound.GetString(2)}",
            "EngineSFX" => $"EF {sound.GetString(0)} {sound.GetString(1)}",
            _ => null,
        };
    }
}
