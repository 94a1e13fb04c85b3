using Everglow.Engine.Platform;

namespace Everglow.Core;

/// <summary>One choice of the player: a bool, int, float or string with its stored key and its default.</summary>
public sealed class Setting<T>
{
    /// <summary>Every setting of this type, in order of creation.</summary>
    public static readonly List<Setting<T>> settings = [];

    public Setting(string playerPref, T defaultValue, Action<T>? saveDelegate = null)
    {
        (this.playerPref, Default, value, this.saveDelegate) = (playerPref, defaultValue, defaultValue, saveDelegate);
        settings.Add(this);
    }

    public T Default { get; }
    /// <summary>The lowest and the highest value, also of its slider; others are clamped.</summary>
    public (T Lowest, T Highest)? Range { get; init; }
    public T value { get; private set; }
    /// <summary>The key under which it is stored.</summary>
    public string playerPref { get; }
    /// <summary>Runs after a change; it does not save.</summary>
    public event Action<T>? saveDelegate;

    public static implicit operator T(Setting<T> setting) => setting.value;
    public override string ToString() => $"{playerPref} = {value}";

    /// <summary>Takes the stored value. One that is missing or unreadable changes nothing.</summary>
    public void LoadValueFromPlayerPref()
    {
        if (Read() is not T stored) return;
        value = Limit(stored);
        // Of whole numbers most are choices, and the nearest choice is another one.
        if (stored is int && !Equals(value, stored)) value = Default;
    }

    T Limit(T wanted) =>
        Range is not var (lowest, highest) ? wanted
        : Comparer<T>.Default.Compare(wanted, lowest) < 0 ? lowest
        : Comparer<T>.Default.Compare(wanted, highest) > 0 ? highest : wanted;

    object? Read() => value switch
    {
        bool => Store.GetInt(playerPref) is { } flag ? flag == 1 : (object?)null,
        int => Store.GetInt(playerPref),
        float => Store.GetFloat(playerPref) is { } number && float.IsFinite(number) ? number : null,
        string => Store.GetText(playerPref),
        _ => null,
    };

    /// <summary>Changes the value; the same value again does nothing at all.</summary>
    /// <param name="updatePref">Whether the value is stored.</param>
    /// <param name="savePrefsToDisk">Whether what is stored goes to the disk now; else with the next that does.</param>
    /// <param name="broadcastUpdate">Whether listeners of the setting are called.</param>
    public void Set(T newValue, bool updatePref, bool savePrefsToDisk, bool broadcastUpdate)
    {
        newValue = Limit(newValue);
        if (EqualityComparer<T>.Default.Equals(value, newValue)) return;
        value = newValue;
        if (updatePref) SaveToPrefs(savePrefsToDisk);
        if (broadcastUpdate) BroadcastUpdate();
    }

    public void SaveToPrefs(bool savePrefsToDisk)
    {
        switch (value)
        {
            case bool flag: Store.SetInt(playerPref, flag ? 1 : 0); break;
            case int number: Store.SetInt(playerPref, number); break;
            case float number: Store.SetFloat(playerPref, number); break;
            case string text: Store.SetText(playerPref, text); break;
        }
        if (savePrefsToDisk) Store.Save();
    }

    public void BroadcastUpdate() => saveDelegate?.Invoke(value);

    public void ResetToDefault(bool updatePref, bool savePrefsToDisk, bool broadcastUpdate) =>
        Set(Default, updatePref, savePrefsToDisk, broadcastUpdate);

    public static void LoadAllValuesFromPlayerPrefs()
    {
        foreach (var setting in settings) setting.LoadValueFromPlayerPref();
    }

    /// <param name="except">Settings that stay as they are.</param>
    public static void ResetAllSettingsToDefault(bool updatePref, bool savePrefsToDisk, bool broadcastUpdate,
        IReadOnlyList<Setting<T>>? except = null)
    {
        foreach (var setting in settings)
            if (except?.Contains(setting) != true) setting.ResetToDefault(updatePref, savePrefsToDisk, broadcastUpdate);
    }

    /// <summary>The first setting with that key, or null.</summary>
    public static Setting<T>? GetSettingByPref(string key) => settings.Find(setting => setting.playerPref == key);
}
