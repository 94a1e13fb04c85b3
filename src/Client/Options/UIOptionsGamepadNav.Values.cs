/*
 * Turns left, right and submit into changes of the highlighted control. Adjustable controls and
 * sliders change at once, while a combo box only previews its next choice silently. Submit makes
 * the preview final by raising Changed; RevertPreview, called when the highlight moves or is
 * suspended, puts the old choice back.
 */
using Everglow.Audio;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Options;

/// <summary>Changes the highlighted control's value.</summary>
public sealed partial class UIOptionsGamepadNav
{
    ComboBox? previewDropdown;
    /// <summary>
    /// Has a meaning only while previewDropdown is set.
    /// </summary>
    int previewOriginalValue;

    static bool IsAdjustable(Control control) => control is Slider or ComboBox || control.Object.Get<IOptionAdjustable>() != null;

    void Adjust(int sign)
    {
        if (current!.Object.Get<IOptionAdjustable>() is { } adjustable) adjustable.Adjust(sign);
        else if (current is Slider slider)
        {
            // A tenth of the range: from 0 to 50 a step is 5. If the range is empty, the next line
            // steps by 1.
            float step = slider.Whole ? 1 : (slider.Max - slider.Min) * 0.1f;
            slider.Value += (step > 0 ? step : 1) * sign;
        }
        else if (current is ComboBox { Options.Count: > 0 } box) Preview(box, sign);
    }

    /// <summary>Shows another choice; it is applied when the player presses the button.</summary>
    void Preview(ComboBox box, int sign)
    {
        // Stored at the first step only, so after several steps the revert still goes back to the
        // applied choice.
        if (previewDropdown != box) (previewDropdown, previewOriginalValue) = (box, box.Value);
        int last = box.Options.Count - 1;
        // Leaves out the blank last line: with four lines, the last of them blank, the highest
        // choice is 2.
        if (last > 0 && box.Options[last].Text == "") last--;
        box.SetSilently(Math.Clamp(box.Value + sign, 0, last));
    }

    void RevertPreview()
    {
        if (previewDropdown.IsAlive()) previewDropdown.SetSilently(previewOriginalValue);
        previewDropdown = null;
    }

    void Submit()
    {
        switch (current)
        {
            case Toggle toggle: UIGamepadNav.Press(toggle); break;
            case Button button:
                // The press comes first, since FocusIfGamepad accepts only a control that is
                // active in the scene.
                UIGamepadNav.Press(button);
                if (button.Object.Get<OptionsTabDefaultFocus>() is { } tab) FocusIfGamepad(tab.defaultControl);
                break;
            case ComboBox box when box == previewDropdown:
                // Cleared before Changed is raised, so a later revert, as when a dialog opens,
                // cannot undo the choice.
                previewDropdown = null;
                box.Object.Get<UIButtonSound>()?.Play();
                if (box.Value != previewOriginalValue) box.Changed.Raise(box.Value);
                break;
            case Slider slider: slider.Object.Get<VolumeSlider>()?.ToggleMute(); break;
        }
    }
}
