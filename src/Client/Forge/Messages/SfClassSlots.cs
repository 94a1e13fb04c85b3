/*
 * Reads and changes the slots in CharacterClass.ClassNodes itself, keyed by slot number as text;
 * for a class that is not there, changes do nothing.
 */
using Everglow.Skills;
using Newtonsoft.Json.Linq;

namespace Everglow.Forge;

/// <summary>The skill in each slot of a class.</summary>
public static class SfClassSlots
{
    public static JObject? Slots(string? className) =>
        string.IsNullOrEmpty(className) ? null : (CharacterClass.ClassNodes?[className] as JObject)?["Skills"] as JObject;

    public static void Set(string? className, int slot, int skill)
    {
        if (Slots(className) is { } slots) slots[Key(slot)] = skill;
    }

    public static void Remove(string? className, int slot) => Slots(className)?.Remove(Key(slot));

    /// <summary>
    /// Counts up from 0 to the first gap: with 0, 1 and 3 taken it gives 2. An unknown class gives
    /// 0.
    /// </summary>
    public static int FirstFree(string? className)
    {
        int slot = 0;
        while (Slots(className)?.ContainsKey(Key(slot)) == true) slot++;
        return slot;
    }

    static string Key(int slot) => slot.ToString();
}
