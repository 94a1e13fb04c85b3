using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>A component that registers itself at its rectangle while it is enabled.</summary>
public abstract class RectPart : Component
{
    public UiRect Rect => Object.Transform as UiRect ?? (UiRect)Object.Add(typeof(UiRect));

    private protected abstract void Known(UiRect rect, bool isOn);

    private protected override void Switched() => Known(Rect, IsOn);
}
