namespace Everglow.Story;

// How everything stands before a page, whichever page was shown last.
public sealed partial class Dialogger_Manager
{
    const string Camera = "Camera", Fade = "Fade", Buttons = "Buttons";

    /// <summary>The pages by which the film has come to the present one, which is the last of them.</summary>
    readonly List<int> way = [];

    /// <summary>Lets everything stand as the pages before have left it, without its movements there.</summary>
    void Prepare(int index)
    {
        var last = LastLines(way.SkipLast(1));
        invisoboxGlobal = Pages[0].Exists(static line => line.Contains("Invisibox", StringComparison.Ordinal));
        cam.Show(Still(Last(last, Camera) ?? CameraLine.Usual, CameraLine.Motion), true);
        foreach (var box in boxes.Values) box.Show(Last(last, $"Box{{{box.ID}") ?? BoxLine.Usual(box.ID), true);
        foreach (var actor in actors.Values) Stand(actor, last);
        choices.Clean();
        if (Last(last, Buttons) is { } painted) choices.ShowOptions(painted);
        if (index > 1) fader.Cut(IsBlack(last));
    }

    static bool IsBlack(Dictionary<string, string> last) =>
        last.GetValueOrDefault(Fade)?.Contains("ToBlack", StringComparison.Ordinal) == true;

    static void Stand(CutsceneActor actor, Dictionary<string, string> last)
    {
        actor.Object.IsActive = true;
        actor.Show(Still(Last(last, $"Object{{{actor.ID}") ?? ActorLine.Usual(actor.ID, actor.isBG), ActorLine.Motion), true);
        if (Last(last, $"Actor{{{actor.ID}") is { } played) actor.Play(played);
        else actor.Rest();
    }

    static Dialogger_Command? Last(Dictionary<string, string> last, string thing) =>
        last.TryGetValue(thing, out string? line) ? Dialogger_Command.Create(line) : null;

    /// <summary>A line without its shake, which belongs to its own page. Otherwise the editor would write it into all later ones.</summary>
    static Dialogger_Command Still(Dialogger_Command line, int motion) =>
        Motion.Read(line.GetString(motion)) is { ShakeKind: > 0 } shaking
            ? line.With(motion, (shaking with { ShakeKind = 0 }).ToString()) : line;

    /// <summary>How a text box stands before a page, for whoever takes the shortest way there.</summary>
    public Dialogger_Command BoxBefore(int page, int id) =>
        Last(LastLines(WayTo(page).SkipLast(1)), $"Box{{{id}") ?? BoxLine.Usual(id);

    /// <summary>The last lines of some pages, one for each thing that they name.</summary>
    Dictionary<string, string> LastLines(IEnumerable<int> pages)
    {
        var last = new Dictionary<string, string>();
        foreach (int page in pages.Reverse())
            for (int i = Pages[page].Count - 1; i >= 0; i--)
                if (!KeepsLook(Pages[page][i])) last.TryAdd(KeyOf(Pages[page][i]), Pages[page][i]);
        return last;
    }

    /// <summary>Whether a line leaves an animation, or the colours of answers, as they are.</summary>
    static bool KeepsLook(string line) => line.StartsWith("Actor{", StringComparison.Ordinal)
        && Dialogger_Command.Create(line).GetString(1) == "n"
        || line.StartsWith("Buttons{", StringComparison.Ordinal) && Dialogger_Command.Create(line).GetString(CutsceneChoices.Colors) == "";

    /// <summary>How all lines begin that are about the same thing, such as "Box{2".</summary>
    static string KeyOf(string line)
    {
        int values = line.IndexOf('{'), second = line.IndexOfAny(['|', '}']);
        string name = values < 0 ? line : line[..values];
        return name.EndsWith("Black", StringComparison.Ordinal) ? Fade : name is Camera or Buttons || second < 0 ? name : line[..second];
    }
}
