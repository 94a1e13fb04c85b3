/*
 * Fills one speech bubble of a dialog panel with its text, colours and nameplate.
 * UIApopListManager calls Show once the bubble is made, and Renew later, when the player's
 * situation may have changed. Both decide through the stored data whether the bubble is visible,
 * so a hidden one keeps its content and can appear without being filled again.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>Something that is said in a dialog, with the speaker's name if another one speaks.</summary>
public sealed class UIApopBubbleObjects : Component
{
    [Required] public TextLabel TopBoxText = null!;
    [Required] public Image TopBox = null!;
    /// <summary>Points at the NPC.</summary>
    public Image? Lead;
    /// <summary>For a short name, a name with a short subtitle beside it, and a name above a long subtitle.</summary>
    [Required] public Image TopNamePlateNoSubImage = null!, TopNamePlateShortSubImage = null!, TopNamePlateLongSubImage = null!;
    [Required] public TextLabel TopNamePlateText = null!, TopNamePlateShortName = null!, TopNamePlateShortSub = null!,
        TopNamePlateLongName = null!, TopNamePlateLongSub = null!;

    /// <summary>
    /// Starts as empty data, not null, so that Renew has something to ask even before Show.
    /// </summary>
    ApopBubbleData said = new();

    /// <summary>Shows it only while the player meets its requirements.</summary>
    internal void Renew() => Object.IsActive = said.IsAvailable(0);

    internal void Show(ApopBubbleData data, ApopActorData? speaker)
    {
        said = data;
        // The colour tag is put around the text before the tokens are filled, so filled values
        // take the colour too.
        string text = string.IsNullOrEmpty(data.color) ? data.text ?? "" : $"<color={data.color}>{data.text}</color>";
        TopBoxText.Text = StringReplace.Replace(text);
        if (Lead != null) Lead.Object.IsActive = !data.hideLead;
        Tint(data.changeBoxColor, TopBox, Lead);
        Tint(data.nameplateBoxColor, TopNamePlateNoSubImage, TopNamePlateShortSubImage, TopNamePlateLongSubImage);
        Tint(data.nameplateTextColor, TopNamePlateText, TopNamePlateShortName, TopNamePlateShortSub, TopNamePlateLongName,
            TopNamePlateLongSub);
        if (data.addNameplate) ShowName(Either(data.changeNameplate, speaker?.name), Either(data.changeSubtitle, speaker?.subtitle));
        Renew();
    }

    /// <summary>
    /// The choice is made before the tokens are filled: an own text whose tokens turn out empty
    /// stays empty and does not fall back to the speaker's.
    /// </summary>
    static string Either(string? own, string? other) => StringReplace.Replace(string.IsNullOrEmpty(own) ? other : own);

    /// <summary>
    /// A colour that is missing or can't be parsed leaves the parts as the template has them. Parts
    /// may be null because Lead is optional.
    /// </summary>
    static void Tint(string? color, params ReadOnlySpan<Graphic?> parts)
    {
        if (!Color.TryParse(color, out var tint)) return;
        foreach (var part in parts)
            if (part != null) part.Color = tint;
    }

    /// <summary>
    /// Writes the name to the labels of all three plates, then switches on just the one that suits
    /// the subtitle. It switches none off, so the plates have to start hidden; with an empty name
    /// they stay as they are.
    /// </summary>
    void ShowName(string name, string subtitle)
    {
        if (name == "") return;
        foreach (var label in (ReadOnlySpan<TextLabel>)[TopNamePlateText, TopNamePlateShortName, TopNamePlateLongName]) label.Text = name;
        foreach (var label in (ReadOnlySpan<TextLabel>)[TopNamePlateShortSub, TopNamePlateLongSub]) label.Text = subtitle;
        bool isLong = TopNamePlateLongName.Size / TopNamePlateShortSub.Size * subtitle.Length > name.Length;
        (subtitle == "" ? TopNamePlateNoSubImage : isLong ? TopNamePlateLongSubImage : TopNamePlateShortSubImage).Object.IsActive = true;
    }
}
