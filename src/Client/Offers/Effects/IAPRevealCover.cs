/*
 * Hides an offer card under a cover that shines and teeters until it is pressed. Sync decides from
 * the card's offer whether the cover is active, and locks or unlocks the card to match. A press
 * goes to Reveal, which unlocks the card, records the offer and starts the fade. From then on
 * OnUpdate runs Fade in place of Tempt, until the cover switches its own object off. Sync has to
 * run again after the card gets another offer.
 */
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Wraps a deal until the player touches it.</summary>
public sealed class IAPRevealCover : Component
{
    public IAPOfferCard? card;
    [Required] public Button button = null!;
    [Required] public Graphic cover = null!;
    [Required] public CanvasGroup group = null!;
    public UiRect? shimmer, shimmerArea, teeter;
    public Color coverColor = new(1, 0.85f, 0.24f), flashColor = Color.White;
    public float flashTime = 0.08f, fadeTime = 0.3f, shimmerDuration = 0.7f;
    /// <summary>The shortest and the longest pause between two shines.</summary>
    public System.Numerics.Vector2 shimmerPause = new(1.5f, 4.5f);
    public float teeterAngle = 6, teeterPeriod = 1.6f;

    float shimmerClock, pause, teeterPhase, revealClock;
    bool revealing;

    protected override void OnCreated() => button.Clicked.Add(Reveal);

    protected override void OnEnabled()
    {
        pause = Overlay.Between(shimmerPause);
        // A random start between minus one pause and zero, like the random teeter phase, keeps
        // covers that appear together from moving in step.
        shimmerClock = -Random.Shared.NextSingle() * pause;
        teeterPhase = Random.Shared.NextSingle() * MathF.Tau;
        PlaceShine();
    }

    /// <summary>Wraps the card as long as the player has not seen its offer.</summary>
    public void Sync()
    {
        bool isWrapped = IAPShopService.IsWrapped(card?.Offer);
        if (card != null) Unlock(card, !isWrapped);
        // A cover may be reused in the middle of its fade, so the state, colour, alpha and button
        // all go back to the start.
        revealing = false;
        (cover.Color, group.Alpha, button.Interactable) = (coverColor, 1, true);
        Object.IsActive = isWrapped;
    }

    static void Unlock(IAPOfferCard card, bool on)
    {
        if (card.buyButton != null) card.buyButton.Interactable = on;
        // It hangs over the edge, where no paper hides it.
        IAPShopUI.SetActive(card.ribbon, on && card.Offer?.ribbon is { Length: > 0 });
    }

    void Reveal()
    {
        // A second press during the fade is ignored, as is one while the card has no offer.
        if (revealing || card?.Offer is not { } offer) return;
        (revealing, revealClock, button.Interactable) = (true, 0, false);
        Unlock(card, true);
        IAPShopService.RevealedOffers.Add(offer.id);
        IAPShopService.NotifyAttention();
        IAPShopWindow.Instance?.OnOfferRevealed((UiRect)Transform, card.buyButton);
    }

    protected override void OnUpdate()
    {
        if (revealing) Fade();
        else Tempt();
    }

    void Tempt()
    {
        if (teeter != null && teeterPeriod > 0)
            teeter.Angles = new(0, 0, teeterAngle * MathF.Sin(MathF.Tau * Clock.Unscaled / teeterPeriod + teeterPhase));
        shimmerClock += Clock.UnscaledDelta;
        if (shimmerClock > shimmerDuration + pause)
        {
            // The old pause must come off before a new one is drawn, since the cycle that just
            // ended was measured with it.
            shimmerClock -= shimmerDuration + pause;
            pause = Overlay.Between(shimmerPause);
        }
        PlaceShine();
    }

    void PlaceShine()
    {
        float share = shimmerDuration > 0 ? shimmerClock / shimmerDuration : 0;
        if (shimmer != null && shimmerArea != null) Shine.Place(shimmer, shimmerArea, share);
    }

    void Fade()
    {
        revealClock += Clock.UnscaledDelta;
        cover.Color = Color.Lerp(coverColor, flashColor, flashTime > 0 ? revealClock / flashTime : 1);
        // Until the flash is over the clamped share is 0 and the cover stays opaque. With 0.08 and
        // 0.3 seconds, alpha is 0.5 at 0.23 and 0 at 0.38.
        group.Alpha = fadeTime > 0 ? 1 - Num.Clamp01((revealClock - flashTime) / fadeTime) : 0;
        if (group.Alpha <= 0) Object.IsActive = false;
    }
}
