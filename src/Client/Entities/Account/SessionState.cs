/*
 * Keeps what the client remembers for a session in static members; small helpers reach the string
 * store, and Clear empties both collections but leaves LoginData and JumpsToServers alone.
 */
namespace Everglow.Entities;

/// <summary>State of one signed-in session.</summary>
public static class SessionState
{
    [field: PerVisit] public static LoginData? LoginData { get; set; }
    /// <summary>Whether the next sign-in goes straight to the server list.</summary>
    public static bool JumpsToServers { get; set; }
    [field: PerVisit] public static Dictionary<string, string> DataStore { get; } = [];
    [field: PerVisit] public static Dictionary<int, List<string>> ItemSponsors { get; } = [];

    public static void SaveValue(string key, string value) => DataStore[key] = value;
    /// <summary>
    /// An absent key reads as an empty string; HasKey tells it from a stored empty one.
    /// </summary>
    public static string LoadKey(string key) => DataStore.GetValueOrDefault(key, "");
    public static bool HasKey(string key) => DataStore.ContainsKey(key);
    public static void DeleteKey(string key) => DataStore.Remove(key);

    public static void Clear()
    {
        DataStore.Clear();
        ItemSponsors.Clear();
    }
}
