using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Hud;
using Everglow.Settings;

namespace Everglow.Options;

/// <summary>A toggle for one setting.</summary>
public sealed class UIOptionToggle : Component
{
    /// <summary>The key under which the setting is stored.</summary>
    public string prefName = "";
    [Required] public Toggle tog = null!;
    /// <summary>Whether it changes a stored number that is not a setting.</summary>
    public bool classic;
    /// <summary>Whether its setting is a number.</summary>
    public bool isInt;

    Setting<bool>? setting;
    Setting<int>? intSetting;
    bool wakeUp;

    protected override void OnCreated() => Refresh();
    protected override void OnEnabled()
    {
        Hear(SettingsManager.AllReset, Refresh);
        Refresh();
    }

    /// <summary>Shows the present value of the setting.</summary>
    public void Refresh()
    {
        if (classic) Wake((Store.GetInt(prefName) ?? 0) > 0);
        else if (prefName == "")
        {
            Log.Error("UIOptionToggle: prefName not set.");
            wakeUp = true;
        }
        else if (isInt && (intSetting ??= Setting<int>.GetSettingByPref(prefName)) is { } number) Wake(number.value > 0);
        else if (!isInt && (setting ??= Setting<bool>.GetSettingByPref(prefName)) is { } flag) Wake(flag.value);
        else Log.Error("UIOptionToggle: No setting found for " + prefName);
    }

    void Wake(bool on)
    {
        tog.SetSilently(on);
        wakeUp = true;
    }

    [Bindable]
    public void ToggleChanged()
    {
        if (!wakeUp) return;
        int number = tog.IsOn ? 1 : 0;
        if (classic) Store.SetInt(prefName, number);
        else if (isInt && intSetting != null) SettingsManager.Choose(intSetting, number);
        else if (setting != null) SettingsManager.Choose(setting, tog.IsOn);
        if (prefName == "AntiAliasing" && intSetting != null) HUDCanvas.instance?.SetAA(intSetting);
        if (setting != null) tog.SetSilently(setting);        // a change may have been refused
    }

    [Bindable]
    public void Logs()
    {
        Log.Info($"Setting pref: {prefName} ({(isInt ? "int" : "bool")})");
        Log.Info($"Setting pref is now {(tog.IsOn ? "true" : "false")}");
    }
}
