/*
 * Holds the window's looks and sounds. SelectTab calls ChangeCloth, which sets a target colour and
 * the drifting signs, and OnUpdate calls BlendCloth until the blend reaches 1. The shop song
 * starts in init and ends in Destroy. OnOfferRevealed plays the coins of an unwrapped deal and
 * adds the gold to the shown purse as they land.
 */
using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Animation;
using Everglow.Engine.Audio;
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.World;

namespace Everglow.Offers;

/// <summary>
/// A name and the number that Music.PlayOver takes; only the number is used to play it.
/// </summary>
public sealed record ShopSong
{
    public string name = "";
    public int soundtrackID;
}

/// <summary>The cloth behind the pages, the music, and the coins of an unwrapped deal.</summary>
public sealed partial class IAPShopWindow
{
    public IAPFloatingIcons? floatingIcons;
    /// <summary>How many signs drift behind each page.</summary>
    public int[] floatingIconCounts = [50, 50, 40, 50, 30, 30, 40, 40];
    public Image? backgroundBase, backgroundTint, backgroundBottom, backgroundTop;
    public Color[] tabColors =
    [
        new(0.2f, 0.62f, 0.32f), new(0.48f, 0.25f, 0.75f), new(0.78f, 0.08f, 0.14f), new(0.48f, 0.25f, 0.75f),
        new(0.16f, 0.52f, 0.8f), new(0.74f, 0, 0), new(0.12f, 0.55f, 0.55f), new(0.76f, 0.4f, 0.1f),
    ];
    /// <summary>How much darker the cloth is at its lower edge, and lighter at the upper one, for each tab and for the others.</summary>
    public float[] tabBottomDarken = [0.6f, 0.6f, 0.6f, 0.6f, 0.6f, 0.85f, 0.6f, 0.6f];
    public float[] tabTopLighten = [0.3f, 0.3f, 0.3f, 0.3f, 0.3f, 0.06f, 0.3f, 0.3f];
    public float bottomDarken = 0.65f, topLighten = 0.55f, colorBlendTime = 0.3f;

    /// <summary>What unwrapping a deal gives. It is only shown: the server pays nothing.</summary>
    public int revealGold = 10;
    public Sound? revealSound;
    public Sprite[] coinFrames = [];
    public float coinSize = 72;
    public int maxRevealCoins = 20;
    /// <summary>The coin beside the player's gold.</summary>
    public UiRect? goldTarget;

    public bool playShopMusic = true;
    public List<ShopSong> shopSongs =
    [
        new() { name = "The Lantern Spire", soundtrackID = 272 }, new() { name = "Copperleaf Arcade", soundtrackID = 252 },
        new() { name = "Down to the Weavers' Row", soundtrackID = 169 }, new() { name = "Crooked Kettle Lodge", soundtrackID = 114 },
        new() { name = "Salted Eel Alehouse", soundtrackID = 247 }, new() { name = "Thistledown Hostel", soundtrackID = 124 },
        new() { name = "Elder Grove Chapel", soundtrackID = 319 }, new() { name = "Harbor Commons", soundtrackID = 26 },
    ];
    public int shopSongIndex;

    /// <summary>A colour, and how much its edges differ from it.</summary>
    readonly record struct Cloth(Color Color, float Lighten, float Darken);

    /// <summary>
    /// The blend runs between the first two, and the third is what was last put on the layers.
    /// </summary>
    Cloth from, to, shown;
    float colorBlend = 1;
    int playingSongID;
    Tween? bump;

    void ChangeCloth(int tab, bool slowly)
    {
        // A tab without a colour of its own keeps the present cloth, but its signs still change.
        if (tab < tabColors.Length)
        {
            // The edge arrays may be shorter than the colours; the general values then fill in.
            to = new(tabColors[tab], At(tabTopLighten, tab, topLighten), At(tabBottomDarken, tab, bottomDarken));
            (from, colorBlend) = slowly ? (shown, 0) : (to, 1);
            // A slow change starts from what is on screen, so switching tabs in the middle of a
            // blend causes no jump. A quick one shows the target at once.
            ApplyBackground(from);
        }
        // A tab without an icon leaves the old signs drifting, and one without a count passes -1.
        if (FloatingIconFor(tab) is { } icon) floatingIcons?.SetSprite(icon, At(floatingIconCounts, tab, -1));
    }

    /// <summary>
    /// The Glintmarks tab takes its sign from the settings, the others from the icon on their tab
    /// button.
    /// </summary>
    Sprite? FloatingIconFor(int tab) =>
        tab == (int)IAPShopTab.BuyGlintmarks ? IAPShopSettings.Instance.glintmarksIcon : tabs.ElementAtOrDefault(tab)?.icon?.Sprite;

    /// <summary>
    /// Only the upper end is checked, so tab must not be negative.
    /// </summary>
    static T At<T>(T[] values, int tab, T otherwise) => tab < values.Length ? values[tab] : otherwise;

    void BlendCloth()
    {
        // At 0.3 seconds, a frame of 0.03 seconds adds a tenth. A blend time of zero or less
        // finishes at once, which also avoids the division.
        colorBlend = colorBlendTime > 0 ? Num.Clamp01(colorBlend + Clock.UnscaledDelta / colorBlendTime) : 1;
        float Blend(float from, float to) => Num.Lerp(from, to, colorBlend);
        ApplyBackground(new(Color.Lerp(from.Color, to.Color, colorBlend), Blend(from.Lighten, to.Lighten), Blend(from.Darken, to.Darken)));
    }

    void ApplyBackground(Cloth cloth)
    {
        shown = cloth;
        Tint(backgroundBase, cloth.Color);
        Tint(backgroundTint, cloth.Color);
        // A darken of 0.6 goes 60% of the way to black; the upper edge goes towards white in the
        // same way.
        Tint(backgroundBottom, Color.Lerp(cloth.Color, Color.Black, cloth.Darken));
        Tint(backgroundTop, Color.Lerp(cloth.Color, Color.White, cloth.Lighten));
    }

    static void Tint(Image? layer, Color color)
    {
        // Keeps the layer's own alpha, so the strength set on each image survives the tinting.
        if (layer != null) layer.Color = color.WithAlpha(layer.Color.A);
    }

    void PlayShopSong()
    {
        if (!playShopMusic || shopSongs.Count == 0) return;
        // An index out of range is brought to the nearest song instead of failing.
        playingSongID = shopSongs[Math.Clamp(shopSongIndex, 0, shopSongs.Count - 1)].soundtrackID;
        Music.PlayOver(playingSongID);
    }

    void StopShopSong()
    {
        // Ends a song only if one was started, and the reset below makes a second call do nothing.
        if (playingSongID > 0) Music.EndOver(playingSongID, fade: 0);
        playingSongID = 0;
    }

    /// <summary>Lets coins fly from an unwrapped deal to the player's gold, and a controller go on to its button.</summary>
    public void OnOfferRevealed(UiRect deal, Button? button)
    {
        // Lead looks for the button nearest to this point once the present selection is no longer
        // valid. Without a button the point is cleared, and the current tab is chosen instead.
        if (GameInput.LeadsWindows) lastHighlight = button?.Transform.ToWorld(default);
        if (revealSound != null) AudioManager.Play(SoundRequest.For(revealSound, SoundChannel.UI));
        if (revealGold < 1 || Entity.myPlayerData.Info is not { } purse) return;
        // At least one coin flies, and never more than there is gold: 10 gold makes 10 coins,
        // while 50 gold with a limit of 20 makes 20.
        int count = Math.Clamp(revealGold, 1, Math.Max(maxRevealCoins, 1)), paid = 0, landed = 0;
        void Pay(int amount)
        {
            // Counted even if nothing is paid below, so the closing payment covers just what the
            // coins did not.
            paid += amount;
            // Whoever has signed out meanwhile must not pay into the purse of another character.
            if (amount > 0 && Entity.myPlayerData.Info == purse) purse.SetGold(purse.Gold + amount);
        }
        UICoinBurst.Play((UiRect)Transform, deal.ToWorld(deal.Area.Center), goldTarget, count, coinFrames, coinSize, () =>
        {
            // Shares out the remainder one by one: for 50 gold in 20 coins, the first 10 to land
            // pay 3 and the others 2.
            Pay(revealGold / count + (landed++ < revealGold % count ? 1 : 0));
            BumpGoldPill();
        }, () => Pay(revealGold - paid));
    }

    void BumpGoldPill()
    {
        if (goldTarget?.Parent is not { } pill) return;
        // Finishes the running punch before the next, so that coins landing close together do not
        // stretch the pill further and further.
        bump?.Complete();
        bump = Tween.Punch(pill, new Vector3(0.12f), 0.2f, 6, 0.5f).Unscaled().Bind(this);
    }
}
