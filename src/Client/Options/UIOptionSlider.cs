using Everglow.Engine.Ui;
using Everglow.Settings;

namespace Everglow.Options;

/// <summary>A slider for one setting.</summary>
public sealed class UIOptionSlider : Component
{
    const string Unbound = "changeMe";

    [Required] public Slider slider = null!;
    /// <summary>The key under which the setting is stored.</summary>
    public string pref = Unbound;

    Setting<float>? setting;

    protected override void OnEnabled()
    {
        if (pref == Unbound) return;
        setting = Setting<float>.GetSettingByPref(pref);
        if (setting == null)
        {
            Log.Error("UIOptionSlider: No setting found for " + pref);
            return;
        }
        Hear(SettingsManager.AllReset, Refresh);
        Refresh();
    }

    void Refresh() => Show(slider, setting!);

    /// <summary>Shows the value of a setting within its range.</summary>
    internal static void Show(Slider slider, Setting<float> setting)
    {
        if (setting.Range is var (lowest, highest)) (slider.Min, slider.Max) = (lowest, highest);
        slider.SetSilently(setting);
    }

    [Bindable]
    public void OnValueChanged() => setting?.Set(slider.Value, true, true, true);
}
