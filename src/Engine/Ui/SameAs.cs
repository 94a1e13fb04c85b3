using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;

namespace Everglow.Engine.Ui;

/// <summary>Copies the text or sprite of another object to the label or image on its own, whenever it is enabled.</summary>
[ForArchives]
public sealed class SameAs : Component
{
    public Graphic? Other { get; set; }

    protected override void OnEnabled()
    {
        if (Other is TextLabel text && Object.Get<TextLabel>() is { } label) label.Text = text.Text;
        if (Other is Image from && Object.Get<Image>() is { } image) image.Sprite = from.Sprite;
    }
}
