using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>A component that its rectangle knows while it is on.</summary>
public abstract class RectPart : Component
{
    public UiRect Rect => Object.Transform as UiRect ?? (UiRect)Object.Add(typeof(UiRect));

    private protected abstract void Known(UiRect rect, bool isOn);

    private protected override void Switched() => Known(Rect, IsOn);
}
