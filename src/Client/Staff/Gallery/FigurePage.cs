using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Staff;

/// <summary>Plays the states of a jointed figure, seeks and freezes them.</summary>
public sealed class FigurePage : Component
{
    const int SlowRate = 10;
    const float Far = 10000;

    public string Figure = "monsters/wardens/Runewarden";
    [Required] public Transform? Ground;
    [Required] public PageNotes? Notes;
    [Required] public Slider? Moment;
    [Required] public Toggle? Freeze;

    Animator? animator;

    protected override void OnCreated()
    {
        if (Gallery.Find(Figure)?.Instantiate(Ground) is not { } figure) return;
        figure.Transform.Scale = new(75);
        if (figure.Get<SortingGroup>() is { } group) (group.SortingLayer, group.Order) = ("UI", 1);
        figure.Add<FigureDiary>().Notes = Notes;
        animator = figure.Get<Animator>();
        if (animator != null) animator.RestUnseen = true;
    }

    protected override void OnUpdate()
    {
        if (animator is { Speed: > 0 }) Moment!.SetSilently(animator.Current.Loop ? animator.Current.Share % 1 : animator.Current.Share);
    }

    protected override void OnDestroyed() => Screen.FrameLimit = 0;

    [Bindable]
    public void Play(string state)
    {
        Freeze!.IsOn = false;
        animator?.Play(state, 0);
    }

    [Bindable]
    public void Seek(float share)
    {
        Freeze!.IsOn = true;
        animator?.Play(animator.Current.Name, share);
    }

    [Bindable]
    public void SetFrozen(bool isFrozen)
    {
        if (animator != null) animator.Speed = isFrozen ? 0 : 1;
    }

    [Bindable] public void SetSlow(bool isSlow) => Screen.FrameLimit = isSlow ? SlowRate : 0;

    [Bindable]
    public void SetUnseen(bool isUnseen)
    {
        if (animator != null) animator.Transform.Position = new(isUnseen ? Far : 0, 0, 0);
    }
}
