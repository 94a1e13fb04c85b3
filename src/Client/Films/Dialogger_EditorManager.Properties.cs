using Everglow.Story;

namespace Everglow.Films;

// What one press changes of something on the stage.
public sealed partial class Dialogger_EditorManager
{
    /// <summary>Out of sight, below the page.</summary>
    const string Away = "-1000";

    public void Properties_ActorLookLeft(CutsceneActor actor) => Set(actor, ActorLine.Facing, "-1");
    public void Properties_ActorLookRight(CutsceneActor actor) => Set(actor, ActorLine.Facing, "1");
    public void Properties_ActorRot(CutsceneActor actor, int degrees) => Set(actor, ActorLine.Turn, $"{degrees}");

    public void Properties_ActorMoveToCenter(CutsceneActor actor) =>
        Change(actor, actor.Line.With(ActorLine.X, "0").With(ActorLine.Y, "0").With(ActorLine.Z, "0"));

    public void Properties_ActorVisibility(CutsceneActor actor) => Toggle(actor, ActorLine.Visible);
    public void Properties_ActorActive(CutsceneActor actor) => Toggle(actor, ActorLine.Active);
    public void Properties_BoxVisibility(Dialogger_BoxController box) => Toggle(box, BoxLine.Visible);

    void Toggle(IStaged thing, int value) => Set(thing, value, thing.Line.GetInt(value) == 1 ? "0" : "1");

    [Bindable] public void Properties_MakeAllVisible() => ShowAll("1");
    [Bindable] public void Properties_MakeAllInvisible() => ShowAll("0");

    void ShowAll(string visible)
    {
        foreach (var actor in player.actorList) Set(actor, ActorLine.Visible, visible);
    }

    /// <summary>Lets everybody who is seen come to his place in the same time and in the same way.</summary>
    /// <param name="easeType">The number of the ease.</param>
    public void Properties_ActorTweenAll(float speed, int easeType)
    {
        foreach (var actor in player.actorList.Where(CastList.IsVisible))
        {
            var motion = Motion.Read(actor.Line.GetString(ActorLine.Motion)) with { Seconds = speed, Ease = easeType };
            Set(actor, ActorLine.Motion, motion.ToString());
        }
    }

    public void Properties_HideBox(Dialogger_BoxController box) => Change(box, box.Line.With(BoxLine.X, "0").With(BoxLine.Y, Away));
    public void Properties_SetBodyText(Dialogger_BoxController box, string body) => Set(box, BoxLine.Text, body);

    /// <summary>What a text box is called in the editor: its number, and who speaks.</summary>
    public string GetBoxNamePlateNameFromID(int id) => $"B{id} ({player.GetBoxFromID(id)?.nameStore})";

    public void Properties_SetNameAndSubtitle(Dialogger_BoxController box, string name, string subtitle) =>
        Set(box, BoxLine.Name, subtitle == "" ? name : $"{name}\n{subtitle}");
}
