/*
 * Keeps two separate lists of hair styles, one for "M" and one for any other gender text, each
 * with its own current position. Entries are only ever added, so a position stays valid once its
 * list has one.
 */
namespace Everglow.Entities.Avatars;

/// <summary>The styles of hair to choose from, for each body with a place of its own in the list.</summary>
public sealed class EquipOptions
{
    sealed class Choice
    {
        public readonly OrderedDictionary<string, ItemSlots> All = [];
        public int At;
    }

    readonly Choice male = new(), female = new();

    Choice For(string gender) => gender == "M" ? male : female;

    /// <summary>
    /// A name that is already there keeps its first slots; the later ones are ignored.
    /// </summary>
    public void AddOption(string name, ItemSlots slots, string gender) => For(gender).All.TryAdd(name, slots);
    public bool Contains(string name, string gender) => For(gender).All.ContainsKey(name);
    public ItemSlots? GetByName(string name, string gender) => For(gender).All.GetValueOrDefault(name);
    public ItemSlots? GetCurrent(string gender) => For(gender) is { All.Count: > 0 } choice ? choice.All.GetAt(choice.At).Value : null;
    public string? GetCurrentName(string gender) => For(gender) is { All.Count: > 0 } choice ? choice.All.GetAt(choice.At).Key : null;

    public void SetCurrent(string name, string gender)
    {
        var choice = For(gender);
        // An unknown name gives -1 and leaves the choice as it was.
        if (choice.All.IndexOf(name) is >= 0 and var at) choice.At = at;
    }

    public void Next(string gender) => Step(For(gender), 1);
    public void Prev(string gender) => Step(For(gender), -1);

    static void Step(Choice choice, int by)
    {
        int count = choice.All.Count;
        // Adding count keeps the sum from going negative: with 3 styles, Prev from 0 gives (0 - 1
        // + 3) % 3 = 2, and Next from 2 gives 0.
        choice.At = count == 0 ? 0 : (choice.At + by + count) % count;
    }
}
