namespace Everglow.Figures;

/// <summary>Things to wear and to choose from, for each body with a place of its own in the list.</summary>
public sealed class EquipOptions
{
    sealed class Choice
    {
        public readonly OrderedDictionary<string, Template?> All = [];
        public int At;

        /// <summary>Where the choice is; what has not arrived is passed over.</summary>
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

    /// <summary>Keeps a place in the list for something that is still on its way.</summary>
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

    /// <summary>The one that is current as soon as it has arrived.</summary>
    public string? GetWishedName(string gender) => For(gender) is { All.Count: > 0 } choice ? choice.All.GetAt(choice.At).Key : null;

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
