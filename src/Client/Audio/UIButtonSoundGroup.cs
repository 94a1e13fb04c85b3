using Everglow.Engine.Ui;

namespace Everglow.Audio;

/// <summary>Gives the buttons, toggles and boxes below it their clicks, also those that are made later.</summary>
/// <remarks>A group further down takes over for its own part.</remarks>
[ForArchives]
public sealed class UIButtonSoundGroup : Component
{
    public UIButtonSound.SoundSlot soundSlot;
    public UIButtonSound.PlayOn playOn;
    /// <summary>For controls without a sound of their own; a blank keeps them silent.</summary>
    public string soundOverride = "";

    static UIButtonSoundGroup() => Control.Appeared.Add(static control =>
    {
        if (Clicks(control) && control.Object.Get<UIButtonSound>() == null)
            control.Object.GetAbove<UIButtonSoundGroup>(true)?.GiveSound(control);
    });

    public static bool Clicks(Control control) => control is Button or Toggle or ComboBox;

    protected override void OnEnabled() => Apply();

    public void Apply()
    {
        var controls = new List<Control>();
        Object.GetAllBelow(controls, true);
        foreach (var control in controls)
            if (Clicks(control) && control.Object.GetAbove<UIButtonSoundGroup>(true) == this) GiveSound(control);
    }

    void GiveSound(Control control)
    {
        var sound = control.Object.Get<UIButtonSound>();
        if (sound == null)
        {
            sound = control.Object.Add<UIButtonSound>();
            sound.soundOverride = soundOverride;
        }
        sound.Configure(soundSlot, playOn);
    }
}
