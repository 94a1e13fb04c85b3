using Newtonsoft.Json.Linq;

namespace Everglow.Entities;

/// <summary>The skills that the staff's skill editor works on, as the server keeps them.</summary>
public sealed class CharacterClass
{
    public static event Action? OnNodesLoaded;
    /// <summary>Receives the skill that has changed, or -1 after one is gone.</summary>
    public static event Action<int>? OnSuccess;
    public static event Action<string>? OnErrorMessage;

    /// <summary>The palettes of the editor by name.</summary>
    public static Dictionary<string, JObject?>? SkillNodes { get; set; }
    /// <summary>For each class its "Skills": skill ids by slot.</summary>
    public static JObject? ClassNodes { get; set; }
    public static JObject? SkillGuides { get; set; }
    public static Dictionary<int, Skill>? AllSkills { get; set; }

    public static void ClearStaticEvents() => (OnNodesLoaded, OnSuccess, OnErrorMessage) = (null, null, null);

    internal static void RaiseNodesLoaded() => OnNodesLoaded?.Invoke();
    internal static void RaiseSuccess(int skill) => OnSuccess?.Invoke(skill);
    internal static void RaiseErrorMessage(string message) => OnErrorMessage?.Invoke(message);

    /// <summary>Takes over a skill as a message carries it.</summary>
    internal static void Put(int id, JObject? data)
    {
        if (id >= 0) (AllSkills ??= [])[id] = data?.ToObject<Skill>(Wire.Serializer) ?? new();
    }
}
