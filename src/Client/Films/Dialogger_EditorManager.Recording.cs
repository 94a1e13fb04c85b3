using Everglow.Story;

namespace Everglow.Films;

// Changes things on the stage, and writes down how they stand there.
public sealed partial class Dialogger_EditorManager
{
    const string CastComes = "The cast is still on its way.";

    /// <summary>Whether the page can be changed on the stage. Otherwise it tells why not.</summary>
    bool MayChange()
    {
        if (!IsOnStage) Tell(IsSetup ? "This page loads what all others show. Go to one of them first." : CastComes, Theme.amber);
        return IsOnStage;
    }

    /// <summary>Changes one value of a thing.</summary>
    /// <param name="value">Its number in <see cref="BoxLine"/>, <see cref="ActorLine"/> or <see cref="CameraLine"/>.</param>
    public void Set(IStaged thing, int value, string text) => Change(thing, thing.Line.With(value, text));

    /// <summary>Shows a thing as a line says. With the auto key on, the page keeps it; how the thing moves there it always keeps.</summary>
    public void Change(IStaged thing, Dialogger_Command line)
    {
        if (!MayChange()) return;
        if (thing is CutsceneActor) line = StagedPlace.InHundredths(line);
        // A new movement or shake is shown, all else stands there at once.
        bool isMovement = MovementOf(line) != MovementOf(thing.Line);
        thing.Show(line, !isMovement);
        mustRecord |= autoKeyEnabled;
        if (isMovement && !autoKeyEnabled) Keyframe_Object(thing);
        Edited.Raise(thing);
    }

    static (string Motion, string Curve) MovementOf(Dialogger_Command line) => line.Command switch
    {
        "Object" => (line.GetString(ActorLine.Motion), line.GetString(ActorLine.Curve)),
        "Camera" => (line.GetString(CameraLine.Motion), line.GetString(CameraLine.Curve)),
        _ => default,
    };

    /// <summary>Plays an animation, which the page always keeps.</summary>
    /// <param name="second">The animation of the second animator, if there is one.</param>
    /// <param name="start">At which share of it to begin.</param>
    public void Properties_ActorAnimation(CutsceneActor actor, string state, string second = "", float? start = null)
    {
        if (!MayChange()) return;
        string both = second == "" ? state : $"{state}#{second}";
        var line = Dialogger_Command.Of("Actor", start is { } share ? [$"{actor.ID}", both, "1", $"{share}"] : [$"{actor.ID}", both, "1"]);
        actor.Rest();                                // the same one plays again, too
        actor.Play(line);
        Keep(PageLines.Of("Actor", actor.ID), line.ToString());
        Edited.Raise(actor);
    }

    /// <summary>Whether the page holds a thing just as it stands there now.</summary>
    public bool IsKeyed(IStaged thing) => Page.Contains(thing.Line.ToString());
    /// <summary>Whether the page lets an actor play something.</summary>
    public bool isActorAnimated(int id) => Page.CheckConflictingCommands("Actor", id);

    public void Keyframe_Object(IStaged thing)
    {
        if (thing is CutsceneActor actor) Log.Debug($"Keyframe_Object called for OBJ: {actor.ID}");
        if (IsOnStage) NameBoxes();
        Keep(LinesOf(thing), thing.Line.ToString());
    }

    public void UnKeyframe_Object(IStaged thing) => Keep(LinesOf(thing), null);
    public void Keyframe_Actor(CutsceneActor actor) => Keep(PageLines.Of("Actor", actor.ID), AnimationOf(actor));
    public void UnKeyframe_Actor(CutsceneActor actor) => Keep(PageLines.Of("Actor", actor.ID), null);

    Predicate<string> LinesOf(IStaged thing) =>
        thing == player.cam ? PageLines.Of("Camera") : PageLines.Of(thing.Line.Command, thing.Line.GetInt(0));

    /// <summary>Puts a line in place of older ones. What stands on the stage stays as it is.</summary>
    void Keep(Predicate<string> former, string? line)
    {
        if (!MayChange()) return;
        if (mustRecord) RecordEntities();                    // which would bring back what goes now
        Page.RemoveAll(former);
        if (line != null) Page.WriteWord(line);
        PutJumpBehind();
        history.Touch();
        Refreshed.Raise();
    }

    /// <summary>The line for what an actor plays now, or null.</summary>
    public static string? AnimationOf(CutsceneActor actor)
    {
        string both = actor.lastAnim2Name == "" ? actor.lastAnimName : $"{actor.lastAnimName}#{actor.lastAnim2Name}";
        return both == "" ? null : Dialogger_Command.Of("Actor", $"{actor.ID}", both, "1").ToString();
    }

    /// <summary>Writes the page anew: text boxes, what does not stand on the stage, the camera, and the actors.</summary>
    void RecordEntities()
    {
        mustRecord = false;
        if (!IsOnStage) return;
        NameBoxes();
        var page = new List<string>();
        foreach (var box in player.boxList) page.WriteWord(box.Line.ToString());
        foreach (string line in Page)
            if (!IsStaged(Dialogger_Command.Create(line))) page.WriteWord(line);
        page.WriteWord(player.cam.Line.ToString());
        foreach (var actor in player.actorList)
        {
            page.WriteWord(actor.Line.ToString());
            if (autoKeyAnims) WriteAnimation(page, actor);
        }
        Pages[pageNum] = page;
        PutJumpBehind();
        history.Touch();
        Refreshed.Raise();
    }

    /// <summary>Whether a line is written anew from the stage. Somebody who could not be loaded keeps his.</summary>
    bool IsStaged(Dialogger_Command line) =>
        line.Command is "Box" or "Camera" or "" || line.Command == "Object" && player.GetActorFromID(line.GetInt(0)) != null;

    void WriteAnimation(List<string> page, CutsceneActor actor)
    {
        var former = PageLines.Of("Actor", actor.ID);
        if ((AnimationOf(actor) ?? RestOf(actor)) is not { } line) return;
        static string StatesOf(string line) => Dialogger_Command.Create(line).GetString(1);
        if (page.FindLast(former) is { } last && StatesOf(last) == StatesOf(line)) return;
        page.RemoveAll(former);
        page.WriteWord(line);
    }

    /// <summary>The line that lets somebody rest who plays something on another page, from which the film may come.</summary>
    string? RestOf(CutsceneActor actor)
    {
        var played = PageLines.Of("Actor", actor.ID);
        return actor.anim?.Set?.States is [var first, ..] && Pages.Exists(page => page.Exists(played))
            ? Dialogger_Command.Of("Actor", $"{actor.ID}", first.Name, "1").ToString() : null;
    }

    /// <summary>Lets every page name every text box, as it stands there anyway, so that a change concerns one page alone.</summary>
    void NameBoxes()
    {
        foreach (int id in player.boxList.Select(static box => box.ID))
        {
            var lines = PageLines.Of("Box", id);
            for (int page = 1; page < Pages.Count; page++)
                if (!IsJump(Pages, page) && !Pages[page].Exists(lines)) Pages[page].WriteWord(player.BoxBefore(page, id).ToString());
        }
    }

    /// <summary>Adds a text box to the film, and shows it on this page.</summary>
    [Bindable]
    public void Button_AddBox()
    {
        if (!MayChange()) return;
        Settle();
        int id = Free(ref dData.boxCount, "SpawnBox");
        Pages[0].WriteCommand("SpawnBox", $"{id}");
        player.ReadCommand_SpawnBox(id);
        var box = player.GetBoxFromID(id)!;
        box.Show(box.Line.With(BoxLine.Visible, "1"), true);
        if (autoKeyEnabled) RecordEntities();
        else Keyframe_Object(box);
        Select(box);
    }

    /// <summary>Deletes a text box, after a question.</summary>
    public void Properties_CallDeleteBox(int id) =>
        Ask("Delete this text box?", "It goes from every page of the cutscene.", () => Button_DeleteBox(id));

    public void Button_DeleteBox(int id) => ChangeCast(() =>
    {
        DeleteAllReferencesTo("SpawnBox", id);
        DeleteAllReferencesTo("Box", id);
    });

    /// <summary>The next number that nothing on the first page has yet.</summary>
    int Free(ref int next, string command)
    {
        while (Pages[0].CheckConflictingCommands(command, next)) next++;
        return next++;
    }
}
