using Everglow.Engine.Ui;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>The sponsors of an item: on its page, in place of its picture and what can be done with it.</summary>
public sealed class SponsorsView : Component
{
    [Required] public Button sponsorsButton = null!, backButton = null!;
    [Required] public SceneObject sponsorsTitle = null!, SponsorsListContent = null!;
    [Required] public Template SponsorListItemPrefab = null!;
    /// <summary>What makes room for the list.</summary>
    public SceneObject[] covered = [];

    int itemID;

    /// <summary>Travels to the house of the player with that name.</summary>
    public static Action<string> GoToSponsorHome { get; set; } = static _ => { };

    public bool IsShown { get; private set; }
    /// <summary>All buttons of the view, also those that are hidden now.</summary>
    public Button[] Buttons
    {
        get
        {
            var all = new List<Button>();
            Object.GetAllBelow(all, true);
            return [.. all];
        }
    }

    /// <summary>Raised when the view opens or closes.</summary>
    public Signal Toggled { get; } = new();

    protected override void OnEnabled()
    {
        Hear(sponsorsButton.Clicked, () => ShowSponsors(true));
        Hear(backButton.Clicked, () => ShowSponsors(false));
        Hear(ResponseItemSponsors.OnSponsorsReceived, answer =>
        {
            if (answer.ItemID == itemID) PopulateSponsors();
        });
    }

    /// <summary>Offers the sponsors of an item, as soon as the server has told them.</summary>
    public void SetupSponsors(int item)
    {
        itemID = item;
        if (!SessionState.ItemSponsors.ContainsKey(item)) PendingRequests.Send(new RequestItemSponsors(item));
        PopulateSponsors();
    }

    void PopulateSponsors()
    {
        var sponsors = SponsorData.Read(SessionState.ItemSponsors.GetValueOrDefault(itemID));
        Util.DestroyChildren(SponsorsListContent.Transform);
        foreach (var sponsor in sponsors)
            SponsorListItemPrefab.Instantiate(SponsorsListContent.Transform).Get<SponsorOption>()!.setSponsor(sponsor);
        sponsorsButton.Object.IsActive = sponsors.Count > 0 && !IsShown;
    }

    void ShowSponsors(bool on)
    {
        IsShown = on;
        sponsorsTitle.IsActive = SponsorsListContent.IsActive = backButton.Object.IsActive = on;
        sponsorsButton.Object.IsActive = !on;
        foreach (var part in covered) part.IsActive = !on;
        Toggled.Raise();
    }
}
