using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Toolbox;

/// <summary>A field of colours: hue from left to right, light from below to above. A click chooses one, Cancel none.</summary>
[ForArchives]
public sealed class ColorGradient : Component, IPointerClick
{
    /// <summary>Closes whichever is open.</summary>
    public static Signal NewWindowOpened { get; } = new();

    [CodeOnly] public Action<Color>? callback;

    protected override void OnEnabled()
    {
        Hear(NewWindowOpened, Close);
        this.OnCancel(NewWindowOpened.Raise);
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (Transform is not UiRect rect || !rect.ScreenToLocal(e.Position, out var at)) return;
        var share = (at - rect.Area.Min) / rect.Size;
        callback?.Invoke(CreateRGB(share.X, share.Y));
        Close();
    }

    /// <summary>The colour at a point of the field, from 0 to 1. Both edges are red.</summary>
    public static Color CreateRGB(float hue, float light)
    {
        float chroma = 1 - MathF.Abs(2 * light - 1);
        return new(Part(0), Part(4), Part(2));

        float Part(float turn) => Num.Clamp01(light + chroma * (Num.Clamp01(MathF.Abs((hue * 6 + turn) % 6 - 3) - 1) - 0.5f));
    }

    public void Close() => Object.Destroy();
}
