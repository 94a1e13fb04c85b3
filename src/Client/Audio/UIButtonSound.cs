using Everglow.Engine.Ui;

namespace Everglow.Audio;

/// <summary>Plays the click sound of a control.</summary>
/// <remarks>It gets a press before the control does, so a button that closes its own window clicks as well.</remarks>
[ForArchives]
public sealed class UIButtonSound : Component, IPointerDown, IPointerClick, ISubmit
{
    public enum SoundSlot { Button, Menu }
    public enum PlayOn { Click, PointerDown }

    public const string ButtonSoundName = "SFX_Button_Click_Minimal", MenuSoundName = "SFX_Button_Click";

    public SoundSlot soundSlot;
    /// <summary>Played instead of the usual sound; a blank keeps the control silent.</summary>
    public string soundOverride = "";
    /// <summary>When it plays: on the press for buttons that go away then, else on the click.</summary>
    public PlayOn playOn;
    public Control? control;

    public static string SoundFor(SoundSlot slot) => slot == SoundSlot.Menu ? MenuSoundName : ButtonSoundName;

    protected override void OnCreated()
    {
        control ??= Object.Get<Control>();
        HearFirst();
    }

    public void Configure(SoundSlot slot, PlayOn when) => (soundSlot, playOn) = (slot, when);

    public void Play()
    {
        if (control is { IsUsable: false }) return;
        string name = soundOverride == "" ? SoundFor(soundSlot) : soundOverride;
        if (!string.IsNullOrWhiteSpace(name)) AudioManager.Play(name);
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (playOn == PlayOn.PointerDown && e.Button == PointerButton.Left) Play();
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (playOn == PlayOn.Click && e.Button == PointerButton.Left) Play();
    }

    public void OnSubmit(PointerEvent e) => Play();
}
