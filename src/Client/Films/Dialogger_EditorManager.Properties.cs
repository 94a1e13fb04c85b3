using Everglow.Story;

namespace Everglow.Films;

// What single buttons do to a thing. Fields of the windows change its values themselves.
public sealed partial class Dialogger_EditorManager
{
    /// <summary>Out of sight, below the page.</summary>
    const string Away = "-1000";

    public void Properties_HideBox(IStaged box) => Change(box, box.Line.With(BoxLine.X, "0").With(BoxLine.Y, Away));

    public void Properties_ActorLookLeft(IStaged actor) => Set(actor, ActorLine.Facing, "-1");
    public void Properties_ActorLookRight(IStaged actor) => Set(actor, ActorLine.Facing, "1");
    public void Properties_ActorRot(IStaged actor, int degrees) => Set(actor, ActorLine.Turn, $"{degrees}");

    public void Properties_ActorMoveToCenter(IStaged actor) =>
        Change(actor, actor.Line.With(ActorLine.X, "0").With(ActorLine.Y, "0").With(ActorLine.Z, "0"));
}
