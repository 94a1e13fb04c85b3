using Everglow.Assets;

namespace Everglow.Figures;

/// <summary>Hair to choose from, a list for each gender with its own selection. What cannot be loaded is skipped.</summary>
public sealed class HairOptions
{
    sealed class Choice
    {
        public List<HairInfo> All = [];
        public int At;
    }

    readonly Choice male = new(), female = new();
    readonly Dictionary<int, Task<Template?>> looks = [];

    Choice For(string? gender) => gender?.Equals("F", StringComparison.OrdinalIgnoreCase) == true ? female : male;

    /// <summary>Replaces the lists. Of several with the same number the first one counts; what is selected stays so.</summary>
    public void Offer(IReadOnlyCollection<HairInfo> hairs)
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

    public IEnumerable<HairInfo> All => male.All.Concat(female.All);

    /// <summary>Loads one of them, unless it is there or on its way.</summary>
    /// <returns>What the figure wears; null if it cannot be had.</returns>
    public Task<Template?> Fetch(HairInfo hair)
    {
        if (!looks.TryGetValue(hair.ID, out var load) || IsLost(hair)) looks[hair.ID] = load = Load(hair);
        return load;
    }

    static async Task<Template?> Load(HairInfo hair)
    {
        using var ticket = new AssetBundleLoader(hair.Bundle);
        return await ticket.LoadAsync() ? ticket.getGameObject("HelmGO") : null;
    }

    /// <summary>What the figure wears, or null while it is not loaded.</summary>
    public Template? LookOf(HairInfo? hair) =>
        hair != null && looks.GetValueOrDefault(hair.ID) is { IsCompletedSuccessfully: true } load ? load.Result : null;

    bool IsLost(HairInfo hair) => looks.GetValueOrDefault(hair.ID) is { IsCompleted: true } && LookOf(hair) == null;

    /// <summary>The selected hair, even if it is still loading.</summary>
    public HairInfo? Selected(string gender) => For(gender) is { All.Count: > 0 } choice ? choice.All[choice.At] : null;

    public void Select(string name, string gender)
    {
        var choice = For(gender);
        if (choice.All.FindIndex(hair => hair.Name == name) is >= 0 and var at) choice.At = at;
    }

    /// <summary>Selects one that is loaded already, unless the selected one is.</summary>
    /// <returns>Whether there is one.</returns>
    public bool SelectLoaded(string gender)
    {
        var choice = For(gender);
        if (LookOf(Selected(gender)) != null) return true;
        int at = choice.All.FindIndex(hair => LookOf(hair) != null);
        if (at >= 0) choice.At = at;
        return at >= 0;
    }

    /// <summary>Selects the next one, or the one before.</summary>
    public void Step(string gender, int by)
    {
        var choice = For(gender);
        for (int tried = 0, count = choice.All.Count; tried < count; tried++)
        {
            choice.At = (choice.At + by + count) % count;
            if (!IsLost(choice.All[choice.At])) return;
        }
    }
}
