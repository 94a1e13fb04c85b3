namespace Everglow.Figures;

/// <summary>Clothes to choose from, a list for each gender with its own selection.</summary>
public sealed class EquipOptions
{
    sealed class Choice
    {
        public readonly OrderedDictionary<string, Template?> All = [];
        public int At;

        /// <summary>The selected entry; those that are still loading are skipped.</summary>
        public int Place => Find(At, 1);

        public int Find(int from, int by)
        {
            for (int tried = 0, count = All.Count; tried < count; tried++, from += by)
                if (All.GetAt((from + count) % count).Value != null) return (from + count) % count;
            return -1;
        }
    }

    readonly Choice male = new(), female = new();

    Choice For(string gender) => gender == "M" ? male : female;

    /// <summary>Reserves a place in the list for an item that is still loading.</summary>
    public void Announce(string name, string gender) => For(gender).All.TryAdd(name, null);

    public void AddOption(string name, Template look, string gender)
    {
        var all = For(gender).All;
        if (all.GetValueOrDefault(name) == null) all[name] = look;
    }

    public bool Contains(string name, string gender) => GetByName(name, gender) != null;
    public Template? GetByName(string name, string gender) => For(gender).All.GetValueOrDefault(name);
    public Template? GetCurrent(string gender) => For(gender) is { Place: >= 0 and var at } choice ? choice.All.GetAt(at).Value : null;
    public string? GetCurrentName(string gender) => For(gender) is { Place: >= 0 and var at } choice ? choice.All.GetAt(at).Key : null;

    /// <summary>The selected entry, even if it is still loading.</summary>
    public string? GetSelectedName(string gender) => For(gender) is { All.Count: > 0 } choice ? choice.All.GetAt(choice.At).Key : null;

    public void SetCurrent(string name, string gender)
    {
        var choice = For(gender);
        if (choice.All.IndexOf(name) is >= 0 and var at) choice.At = at;
    }

    public void Next(string gender) => Step(For(gender), 1);
    public void Prev(string gender) => Step(For(gender), -1);

    static void Step(Choice choice, int by)
    {
        if (choice.Place is >= 0 and var at) choice.At = choice.Find(at + by, by);
    }
}
