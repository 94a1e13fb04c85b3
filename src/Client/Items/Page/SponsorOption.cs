using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>A sponsor of an item. A click shows the ways to the sponsor's house and page.</summary>
public sealed class SponsorOption : Component
{
    [Required] public TextLabel nameLabel = null!;
    [Required] public SceneObject favStar = null!, arrow = null!;
    [Required] public Button pageButton = null!, homeButton = null!;

    SponsorData sponsor = new("", false);
    bool expanded;

    public void setSponsor(SponsorData data)
    {
        sponsor = data;
        nameLabel.Text = PlayerNames.Shown(data.PlayerName);
        favStar.IsActive = FavoriteSponsors.Has(data.PlayerName);
        SetExpanded(false);
    }

    void SetExpanded(bool on)
    {
        expanded = on;
        (pageButton.Object.IsActive, homeButton.Object.IsActive) = (on, on && sponsor.HasHouse);
        arrow.Transform.Angles = new(0, 0, on ? 180 : 0);
    }

    /// <summary>Marks the sponsor with a star, or takes it away.</summary>
    public void setFavorite(bool on)
    {
        favStar.IsActive = on;
        FavoriteSponsors.Set(sponsor.PlayerName, on);
    }

    [Bindable] public void ToggleFavorite() => setFavorite(!favStar.IsActive);
    [Bindable] public void ToggleExpand() => SetExpanded(!expanded);
    [Bindable] public void showCharacterHome() => SponsorsView.GoToSponsorHome(sponsor.PlayerName);
    [Bindable] public void showCharacterPage() =>
        Desktop.Open($"{Main.AccountService}CharPage?id={Uri.EscapeDataString(sponsor.PlayerName)}");
}

/// <summary>The sponsors on this server whom the player has marked with a star.</summary>
static class FavoriteSponsors
{
    const string Key = "FavoriteSponsors";

    static List<string> Names => [.. ServerStore.GetText(Key).Split('\n', StringSplitOptions.RemoveEmptyEntries)];

    public static bool Has(string name) => Names.Contains(name);

    public static void Set(string name, bool on)
    {
        var names = Names;
        names.Remove(name);
        if (on) names.Add(name);
        ServerStore.SetText(Key, string.Join('\n', names));
        Store.Save();
    }
}

/// <summary>A player who sponsors an item.</summary>
public sealed record SponsorData(string PlayerName, bool HasHouse)
{
    /// <summary>Reads the server's entries: "Mira:false" has no house, "Tor" has one.</summary>
    public static List<SponsorData> Read(IEnumerable<string>? entries) =>
        [.. (entries ?? []).Where(static entry => entry != "").Select(Read)];

    static SponsorData Read(string entry)
    {
        int colon = entry.LastIndexOf(':');
        return colon >= 0 && bool.TryParse(entry[(colon + 1)..], out bool hasHouse) ? new(entry[..colon], hasHouse) : new(entry, true);
    }
}
