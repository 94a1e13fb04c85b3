using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Settings;

namespace Everglow.Ui;

/// <summary>Shows the name of an icon, and its key, while the pointer is on it.</summary>
[LooksOnly, ForArchives]
public sealed class NameUnderPointer : Component, IPointerEnter, IPointerExit
{
    public string text = "";
    /// <summary>Shows its key, if it has one.</summary>
    public TextLabel? key;
    [Required] public SceneObject sign = null!;
    [Required] public TextLabel label = null!;

    public void OnPointerEnter(PointerEvent e)
    {
        // On a phone the finger would cover it.
        if (text == "" || PhonePlace.IsPhone || !SettingsManager.ShowToolTips) return;
        label.Text = key.OrNull() is { Text.Length: > 0 } its ? $"{text}  ({its.Text})" : text;
        sign.IsActive = true;
    }

    public void OnPointerExit(PointerEvent e) => sign.IsActive = false;
    protected override void OnDisabled() => sign.IsActive = false;
}
