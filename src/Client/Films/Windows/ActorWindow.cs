using Everglow.Editing;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The properties of a person, a thing or a picture on the stage.</summary>
public sealed class ActorWindow : MovingWindow
{
    const string None = "none";

    [Required] public PropertyRow place = null!, turn = null!, scale = null!, order = null!, tint = null!;
    [Required] public Button left = null!, right = null!, up = null!, down = null!, centre = null!;
    [Required] public SceneObject animation = null!;
    [Required] public Transform menuPlace = null!;
    [Required] public PropertyRow first = null!, second = null!, start = null!, timer = null!;

    protected override int Movement => ActorLine.Motion;

    CutsceneActor Actor => (CutsceneActor)Thing!;

    protected override void OnCreated()
    {
        base.OnCreated();
        Bind(place, ActorLine.X, ActorLine.Y, ActorLine.Z);
        Bind(turn, ActorLine.Turn);
        Bind(scale, ActorLine.Scale);
        Bind(order, ActorLine.Order);
        Bind(tint, ActorLine.Tint);
        Bind(curve, ActorLine.Curve);
        tint.SetUsual("FFFFFF");
        left.Clicked.Add(() => Set((ActorLine.Facing, "-1")));
        right.Clicked.Add(() => Set((ActorLine.Facing, "1")));
        up.Clicked.Add(() => Set((ActorLine.Turn, "0")));
        down.Clicked.Add(() => Set((ActorLine.Turn, "180")));
        centre.Clicked.Add(() => Set((ActorLine.X, "0"), (ActorLine.Y, "0"), (ActorLine.Z, "0")));
        first.pick!.Clicked.Add(() => EditorMenu.Open(menuPlace, Actor.stateNames,
            state => Editor.Animate(Actor, state, Actor.lastAnim2Name)));
        second.pick!.Clicked.Add(() => EditorMenu.Open(menuPlace, Actor.stateNames2,
            state => Editor.Animate(Actor, Actor.lastAnimName, state)));
        start.Edited.Add(() => Editor.Animate(Actor, Actor.lastAnimName, Actor.lastAnim2Name, start.Number()));
        timer.Edited.Add(() => Editor.Put("Timer", timer.Text));
    }

    protected override void Fill(Dialogger_Command line)
    {
        base.Fill(line);
        title.Text = Actor.Object.Name;
        animation.IsActive = Actor.anim != null;
        second.Object.IsActive = Actor.anim2 != null;
        first.Show(Actor.lastAnimName is "" ? None : Actor.lastAnimName);
        second.Show(Actor.lastAnim2Name is "" ? None : Actor.lastAnim2Name);
        start.Object.IsActive = Dialogger_EditorManager.AnimationOf(Actor) != null;
        var played = Dialogger_Command.Create(Editor.Page.FindLast(PageLines.Of("Actor", Actor.ID)) ?? "");
        start.Show($"{Math.Max(0, played.GetFloat(3))}");
        timer.Show(Editor.ValueOf("Timer") is "" ? "0" : Editor.ValueOf("Timer"));
    }
}
