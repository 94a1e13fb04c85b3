using Everglow.Assets;

namespace Everglow.Figures;

/// <summary>Hair to choose from, a list for each gender with its own selection. What is not loaded is skipped.</summary>
public sealed class HairOptions
{
    sealed class Choice
    {
        public List<BaseLooks.HairInfo> All = [];
        public int At;
    }

    readonly Choice male = new(), female = new();
    readonly Dictionary<int, Template> looks = [];

    Choice For(string? gender) => gender?.Equals("F", StringComparison.OrdinalIgnoreCase) == true ? female : male;

    /// <summary>Replaces the lists. Of several with the same number the first one counts; what is selected stays so.</summary>
    public void Offer(IReadOnlyCollection<BaseLooks.HairInfo> hairs)
    {
        foreach (string gender in (string[])["M", "F"])
        {
            int? selected = Selected(gender)?.ID;
            var choice = For(gender);
            var fitting = hairs.Where(hair => gender.Equals(hair.Gender, StringComparison.OrdinalIgnoreCase));
            choice.All = [.. fitting.DistinctBy(static hair => hair.ID)];
            choice.At = Math.Max(0, choice.All.FindIndex(hair => hair.ID == selected));
        }
    }

    public IEnumerable<BaseLooks.HairInfo> All => male.All.Concat(female.All);

    /// <summary>Loads one of them.</summary>
    public async Task Fetch(BaseLooks.HairInfo hair)
    {
        if (looks.ContainsKey(hair.ID)) return;
        using var ticket = new AssetBundleLoader(hair.Bundle);
        if (await ticket.LoadAsync() && ticket.getGameObject("HelmGO") is { } look) looks[hair.ID] = look;
    }

    /// <summary>What the figure wears, or null while it is not loaded.</summary>
    public Template? LookOf(BaseLooks.HairInfo? hair) => hair == null ? null : looks.GetValueOrDefault(hair.ID);

    /// <summary>The selected hair, even if it is still loading.</summary>
    public BaseLooks.HairInfo? Selected(string gender) => For(gender) is { All.Count: > 0 } choice ? choice.All[choice.At] : null;

    /// <summary>The selected hair, or the next one that is loaded.</summary>
    public BaseLooks.HairInfo? Current(string gender)
    {
        var choice = For(gender);
        return Find(choice, choice.At, 1) is >= 0 and var at ? choice.All[at] : null;
    }

    public void Select(string name, string gender)
    {
        var choice = For(gender);
        if (choice.All.FindIndex(hair => hair.Name == name) is >= 0 and var at) choice.At = at;
    }

    /// <summary>Selects the next one that is loaded, or the one before. 0 only leaves one that is not loaded.</summary>
    public void Step(string gender, int by)
    {
        var choice = For(gender);
        if (Find(choice, choice.At, 1) is >= 0 and var at) choice.At = Find(choice, at + by, by);
    }

    int Find(Choice choice, int from, int by)
    {
        for (int tried = 0, count = choice.All.Count; tried < count; tried++, from += by)
            if (looks.ContainsKey(choice.All[(from + count) % count].ID)) return (from + count) % count;
        return -1;
    }
}
