/*
 * Shows one shop location and passes a press on to the callback given in Bind. Only a discovered
 * location does so; a press on another starts a message that takes the place of the content for a
 * while. OnUpdate drives this message by a clock, where -1 means that none is showing. Bind and
 * OnDisabled both stop it, so a button that is reused or hidden does not keep an old message.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>A place whose shops can be looked at. One where the player has not been yet only says so.</summary>
public sealed class IAPShopLocationButton : Component
{
    [Required] public Button button = null!;
    [Required] public TextLabel nameLabel = null!, detailLabel = null!;
    public string detailFormat = "{0}  -  {1} items", detailNoNpcFormat = "{0} items";
    public SceneObject? currentTag, selectedVisual, lockedBackground;
    public Image? icon;
    public Sprite? mapSprite, lockSprite;
    [Required] public CanvasGroup content = null!, undiscoveredMessage = null!;
    public float messageTime = 2, messageFade = 0.25f;
    public Color selectedTextColor = new(0.165f, 0.11f, 0);

    IAPShopLocation? location;
    Action<IAPShopLocation>? onClick;
    (Color Name, Color Detail)? colors;
    float messageClock = -1;

    protected override void OnCreated() => button.Clicked.Add(Press);

    public void Bind(IAPShopLocation location, bool isCurrent, bool isSelected, Action<IAPShopLocation> click)
    {
        (this.location, onClick, messageClock) = (location, click, -1);
        ShowMessage(0);
        // Without a matching sprite the icon keeps the one it has.
        if (icon != null) icon.Sprite = (location.discovered ? mapSprite : lockSprite) ?? icon.Sprite;
        IAPShopUI.SetActive(lockedBackground, !location.discovered);
        IAPShopUI.SetActive(currentTag, isCurrent);
        IAPShopUI.SetActive(selectedVisual, isSelected);
        nameLabel.Text = location.displayName;
        string names = string.Join(", ", location.shops.Select(static shop => shop.npcName).Where(static name => name != ""));
        int items = location.ItemCount();
        detailLabel.Text = names == "" ? string.Format(detailNoNpcFormat, items) : string.Format(detailFormat, names, items);
        // The normal colours are taken only once, before the first recolouring; later the labels
        // may already carry the selected colour.
        colors ??= (nameLabel.Color, detailLabel.Color);
        (nameLabel.Color, detailLabel.Color) = isSelected ? (selectedTextColor, selectedTextColor) : colors.Value;
    }

    void Press()
    {
        if (location is { discovered: true }) onClick?.Invoke(location);
        else messageClock = 0;
    }

    protected override void OnUpdate()
    {
        if (messageClock < 0) return;
        messageClock += Clock.UnscaledDelta;
        float end = 2 * messageFade + messageTime;
        // The smaller of the time since the start and the time to the end gives both fades. With
        // 0.25, 2 and 0.25 seconds the end is 2.5, and at 2.4 the share is 0.1 / 0.25 = 0.4.
        ShowMessage(Num.Clamp01(MathF.Min(messageClock, end - messageClock) / messageFade));
        // Stops only after the share of 0 has been shown, which brings the content back in full.
        if (messageClock >= end) messageClock = -1;
    }

    void ShowMessage(float share)
    {
        (content.Alpha, undiscoveredMessage.Alpha) = (1 - share, share);
        undiscoveredMessage.Object.IsActive = share > 0;
    }

    protected override void OnDisabled()
    {
        messageClock = -1;
        ShowMessage(0);
    }
}
