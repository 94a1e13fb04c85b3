using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>A sponsor of an item. A click shows the ways to the sponsor's house and page.</summary>
public sealed class SponsorOption : Component
{
    [Required] public TextLabel nameLabel = null!;
    [Required] public SceneObject arrow = null!;
    [Required] public Button pageButton = null!, homeButton = null!;

    SponsorData sponsor = new("", false);
    bool expanded;

    public void setSponsor(SponsorData data)
    {
        sponsor = data;
        nameLabel.Text = PlayerNames.Shown(data.PlayerName);
        SetExpanded(false);
    }

    void SetExpanded(bool on)
    {
        expanded = on;
        (pageButton.Object.IsActive, homeButton.Object.IsActive) = (on, on && sponsor.HasHouse);
        arrow.Transform.Angles = new(0, 0, on ? 180 : 0);
    }

    [Bindable] public void ToggleExpand() => SetExpanded(!expanded);
    [Bindable] public void showCharacterHome() => SponsorsView.GoToSponsorHome(sponsor.PlayerName);
    [Bindable] public void showCharacterPage() =>
        Desktop.Open($"{Main.AccountService}CharPage?id={Uri.EscapeDataString(sponsor.PlayerName)}");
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
