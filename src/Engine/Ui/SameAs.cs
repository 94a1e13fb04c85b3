using Everglow.Engine.Scene;
using Everglow.Engine.Text;

namespace Everglow.Engine.Ui;

/// <summary>When it comes into view, the label or image on the same object takes the text or sprite of another one.</summary>
public sealed class SameAs : Component
{
    public Graphic? Other { get; set; }

    protected override void OnEnabled()
    {
        if (Other is TextLabel text && Object.Get<TextLabel>() is { } label) label.Text = text.Text;
        if (Other is Image from && Object.Get<Image>() is { } image) image.Sprite = from.Sprite;
    }
}
