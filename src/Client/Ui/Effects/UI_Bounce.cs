using System.Numerics;

namespace Everglow.Ui;

/// <summary>Jumps toward one point and falls back to another.</summary>
[LooksOnly, ForArchives]
public sealed class UI_Bounce : Component
{
    const float StepShare = 0.2f;

    public Transform? bouncePos, startPos;
    /// <summary>The duration of a jump in fixed steps.</summary>
    public int usualBounceTime = 40;
    public int bounceTime;
    /// <summary>Whether it stays up until it is called down.</summary>
    public bool mode_stay;
    public bool bounceOn;

    protected override void OnFixedStep()
    {
        bool isUp = mode_stay ? bounceOn : bounceTime >= 1;
        if (isUp) bounceTime--;
        if ((isUp ? bouncePos : startPos).OrNull() is { } to)
            Transform.WorldPosition = Vector3.Lerp(Transform.WorldPosition, to.WorldPosition, StepShare);
    }

    [Bindable] public void Bounce() => bounceTime = usualBounceTime;
    [Bindable] public void TopPos() => bounceOn = true;
    [Bindable] public void BottomPos() => bounceOn = false;
}
