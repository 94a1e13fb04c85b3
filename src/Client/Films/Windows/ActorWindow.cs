using Everglow.Editing;
using Everglow.Engine.Animation;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The properties of a person, a thing or a picture on the stage.</summary>
public sealed class ActorWindow : MovingWindow
{
    const string None = "none";

    [Required] public PropertyRow place = null!, Win_ActorRot = null!, Win_ActorScale = null!, Win_ActorZOrder = null!;
    [Required] public PropertyRow actorColorField = null!, actorTimerField = null!;
    [Required] public Button left = null!, right = null!, up = null!, down = null!, centre = null!;
    [Required] public SceneObject animation = null!;
    [Required] public Transform menuPlace = null!;
    [Required] public PropertyRow Win_AnimationButton = null!, Win_Animation2Button = null!, animNormalizedTime = null!;

    protected override int Movement => ActorLine.Motion;

    CutsceneActor Actor => (CutsceneActor)Thing!;

    protected override void OnCreated()
    {
        base.OnCreated();
        Bind(place, ActorLine.X, ActorLine.Y, ActorLine.Z);
        Bind(Win_ActorRot, ActorLine.Turn);
        Bind(Win_ActorScale, ActorLine.Scale);
        Bind(Win_ActorZOrder, ActorLine.Order);
        Bind(actorColorField, ActorLine.Tint);
        Bind(curve, ActorLine.Curve);
        actorColorField.SetUsual("FFFFFF");
        left.Clicked.Add(() => Editor.Properties_ActorLookLeft(Actor));
        right.Clicked.Add(() => Editor.Properties_ActorLookRight(Actor));
        up.Clicked.Add(() => Editor.Properties_ActorRot(Actor, 0));
        down.Clicked.Add(() => Editor.Properties_ActorRot(Actor, 180));
        centre.Clicked.Add(() => Editor.Properties_ActorMoveToCenter(Actor));
        Win_AnimationButton.pick!.Clicked.Add(Properties_ActorAnimationList);
        Win_Animation2Button.pick!.Clicked.Add(Properties_ActorAnimation2List);
        animNormalizedTime.Edited.Add(Properties_ActorAnimationNormalized);
        actorTimerField.Edited.Add(() => Editor.TurnAfter(actorTimerField.Number()));
    }

    [Bindable] public void MoveAllAlike() => Editor.Properties_ActorTweenAll(seconds.Number(), ease.Whole);

    void Properties_ActorAnimationList() => Dialogger_RightClickManager.SpawnRightClickMenu(menuPlace, Actor.stateNames,
        state => Editor.Properties_ActorAnimation(Actor, state, Actor.lastAnim2Name));

    void Properties_ActorAnimation2List() => Dialogger_RightClickManager.SpawnRightClickMenu(menuPlace, Actor.stateNames2,
        state => Editor.Properties_ActorAnimation(Actor, Actor.lastAnimName, state));

    void Properties_ActorAnimationNormalized()
    {
        Editor.Properties_ActorAnimation(Actor, Actor.lastAnimName, Actor.lastAnim2Name, animNormalizedTime.Number());
        Actor.Run(ShowMoment(Actor.anim!));
    }

    /// <summary>Lets the chosen moment stand still for as long as the slider is held.</summary>
    static IEnumerator<Wait> ShowMoment(Animator animator)
    {
        animator.Speed = 0;
        while (Editor.isDragging) yield return Wait.NextFrame;
        animator.Speed = 1;
    }

    protected override void Fill(Dialogger_Command line)
    {
        base.Fill(line);
        title.Text = Actor.Object.Name;
        animation.IsActive = Actor.anim != null;
        Win_Animation2Button.Object.IsActive = Actor.anim2 != null;
        Win_AnimationButton.Show(Actor.lastAnimName is "" ? None : Actor.lastAnimName);
        Win_Animation2Button.Show(Actor.lastAnim2Name is "" ? None : Actor.lastAnim2Name);
        animNormalizedTime.Object.IsActive = Dialogger_EditorManager.AnimationOf(Actor) != null;
        var played = Dialogger_Command.Create(Editor.Page.FindLast(PageLines.Of("Actor", Actor.ID)) ?? "");
        animNormalizedTime.Show($"{Math.Max(0, played.GetFloat(3))}");
        actorTimerField.Show(Editor.ValueOf("Timer") is "" ? "0" : Editor.ValueOf("Timer"));
    }
}
