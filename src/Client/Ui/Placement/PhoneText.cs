using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Makes a text larger on a phone, and its container wider.</summary>
[LooksOnly, ForArchives]
public sealed class PhoneText : Component
{
    public float scale = 1.5f;
    [Required] public TextLabel text = null!;

    protected override void OnCreated()
    {
        if (!PhonePlace.IsPhone || Transform is not UiRect rect) return;
        text.Size *= scale;
        rect.SizeDelta = rect.SizeDelta with { X = rect.SizeDelta.X * scale };
    }
}
