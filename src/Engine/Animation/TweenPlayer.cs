using System.Numerics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>What a <see cref="TweenPlayer"/> changes.</summary>
public enum TweenKind { Place, Move, Scale, Turn, Alpha }

/// <summary>A tween configured in a template: plays from one value to another, and back.</summary>
[ForArchives]
public sealed class TweenPlayer : Component
{
    Tween? tween;
    float share;

    public TweenKind Kind { get; set; }
    /// <summary>The start value; rotation and alpha use x.</summary>
    public Vector3 From { get; set; }
    public Vector3 To { get; set; }
    /// <summary>Seconds.</summary>
    public float Time { get; set; } = 0.3f;
    public float Delay { get; set; }
    public Ease Ease { get; set; } = Ease.OutQuad;
    public float Overshoot { get; set; } = Easing.Overshoot;
    public bool Unscaled { get; set; }
    /// <summary>Whether it plays each time the component is enabled.</summary>
    public bool PlayWhenEnabled { get; set; } = true;
    /// <summary>Raised when it reaches either end.</summary>
    public Signal Completed { get; } = new();
    public bool IsPlaying => tween is { IsActive: true };

    protected override void OnEnabled()
    {
        if (PlayWhenEnabled) Restart();
    }

    protected override void OnDisabled() => tween?.Kill();

    /// <summary>Plays from the start.</summary>
    [Bindable]
    public void Restart()
    {
        Show(0);
        Go(1, Time, Delay);
    }

    /// <summary>Plays backwards from where it is.</summary>
    [Bindable]
    public void PlayBackwards() => Go(0, Time * share, 0);

    void Go(float to, float time, float delay)
    {
        tween?.Kill();
        if (!IsRunning)
        {
            Show(to);
            return;
        }
        tween = Tween.To(() => share, Show, to, time).Delay(delay).Bind(this);
        if (Unscaled) tween.Unscaled();
        tween.Completed.Add(Completed.Raise);
    }

    void Show(float at)
    {
        share = at;
        var value = From + (To - From) * Easing.At(Ease, at, Overshoot);
        if (Kind == TweenKind.Place) Looks.SetPlace(Transform, value);
        else if (Kind == TweenKind.Move) Transform.WorldPosition = value with { Z = Transform.WorldPosition.Z };
        else if (Kind == TweenKind.Scale) Transform.Scale = value;
        else if (Kind == TweenKind.Turn) Transform.Angles = Transform.Angles with { Z = value.X };
        else if (Looks.Find(Object, "Alpha", out var target, out var member)) member.Write!(target, value.X);
    }
}
