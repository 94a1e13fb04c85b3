using Everglow.Engine.Platform;

namespace Everglow.Settings;

/// <summary>The list of ignored players, and the maps that the player knows. Each server has its own people and maps.</summary>
public static partial class SettingsManager
{
    const int MostIgnored = 30, MostMaps = 1000;
    const string IgnoreKey = "Ignore", KnownMapsKey = "KnownMaps";

    /// <summary>In lower case, the oldest first.</summary>
    public static List<string> ignoreList { get; private set; } = [];
    public static List<string> knownMaps { get; private set; } = [];

    /// <summary>Keys may ask for the settings before it is known which server the game plays on, but not for these.</summary>
    internal static void LoadLists()
    {
        if (ServerStore.GetText(IgnoreKey) is { Length: > 0 } names)
        {
            ignoreList = [.. names.Split(',')];
            ShrinkIgnoreList();
        }
        knownMaps = [.. DefaultKnownMaps];
        foreach (string piece in ServerStore.GetText(KnownMapsKey).Split(',',
            StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
            if (!IsKnown(knownMaps, piece)) knownMaps.Add(piece);
    }

    /// <summary>Another running game of the same player may have added to the lists.</summary>
    static void ReadAnew()
    {
        Store.Refresh();
        LoadLists();
    }

    static bool IsKnown(IEnumerable<string> maps, string name) => maps.Contains(name, StringComparer.OrdinalIgnoreCase);

    public static void Ignore(string name)
    {
        name = name.ToLowerInvariant();
        if (ignoreList.Contains(name)) return;
        ReadAnew();
        ignoreList.Remove(name);
        ignoreList.Add(name);
        ShrinkIgnoreList();
    }

    public static void UnIgnore(string playerName)
    {
        if (ignoreList.Remove(playerName.ToLowerInvariant())) SaveIgnorePrefs();
    }

    public static bool IsIgnoring(string? name)
    {
        if (string.IsNullOrEmpty(name)) return false;
        foreach (string ignored in ignoreList)
            if (ignored.Equals(name, StringComparison.OrdinalIgnoreCase)) return true;
        return false;
    }

    /// <summary>Removes the oldest names beyond thirty, and stores the list.</summary>
    public static void ShrinkIgnoreList()
    {
        if (ignoreList.Count > MostIgnored) ignoreList.RemoveRange(0, ignoreList.Count - MostIgnored);
        SaveIgnorePrefs();
    }

    public static void SaveIgnorePrefs()
    {
        ServerStore.SetText(IgnoreKey, string.Join(',', ignoreList));
        Store.Save();
        IgnoreSettingUpdated.Raise();
    }

    public static void AddKnownMap(string? mapName)
    {
        if (string.IsNullOrEmpty(mapName) || IsKnown(knownMaps, mapName)) return;
        ReadAnew();
        if (!IsKnown(knownMaps, mapName)) knownMaps.Add(mapName.ToLowerInvariant());
        if (knownMaps.Count > MostMaps) knownMaps.RemoveAt(DefaultKnownMaps.Count);
        SaveKnownMapPrefs();
    }

    public static void SaveKnownMapPrefs()
    {
        ServerStore.SetText(KnownMapsKey, string.Join(',', knownMaps.Where(map => !IsKnown(DefaultKnownMaps, map))));
        Store.Save();
    }

    public static void ResetKnownMaps()
    {
        knownMaps = [.. DefaultKnownMaps];
        ServerStore.SetText(KnownMapsKey, "");
        Store.Save();
    }
}
