using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Story;

/// <summary>What one of two speakers says, with his name.</summary>
[ForArchives]
public sealed class TalkBox : Component
{
    /// <summary>A longer subtitle stands below the name instead of beside it.</summary>
    const int LongSubtitle = 18;

    [Required] public UITextBlitter blitter = null!;
    [Required] public Image box = null!, lead = null!;
    [Required] public TextLabel text = null!;
    /// <summary>Shown in the box that the player reads last.</summary>
    [Required] public SceneObject goOn = null!;
    /// <summary>The plates for a name alone, with a short subtitle, and with a long one.</summary>
    [Required] public SceneObject alone = null!, shortPlate = null!, longPlate = null!;

    SceneObject[] Plates => [alone, shortPlate, longPlate];

    static TextLabel? Line(SceneObject plate, string name) => plate.Find(name)?.Get<TextLabel>();

    /// <summary>Types a text, or lets the box leave.</summary>
    public void Show(bool isShown, string? words, string? name, string? subtitle)
    {
        Object.Get<UIMovementTransform>()?.MakeMoveIndex(isShown ? 1 : 0);
        blitter.blit = isShown;
        if (!isShown) return;
        text.Text = "";
        (blitter.blitthis, blitter.blitindex, blitter.blitcheck) = (StringReplace.Replace(words), 0, false);
        var wanted = string.IsNullOrEmpty(name) ? null : string.IsNullOrEmpty(subtitle) ? alone
            : subtitle.Length > LongSubtitle ? longPlate : shortPlate;
        foreach (var plate in Plates)
        {
            plate.IsActive = plate == wanted;
            if (Line(plate, "Name") is { } title) title.Text = name ?? "";
            if (Line(plate, "Subtitle") is { } below) below.Text = subtitle ?? "";
        }
    }

    /// <summary>Changes colours; what is no colour changes nothing.</summary>
    public void Tint(string? boxColor, string? textColor, string? plateColor)
    {
        if (Color.TryParse(textColor, out var ink)) text.Color = ink;
        bool hasPaper = Color.TryParse(boxColor, out var paper), hasLeather = Color.TryParse(plateColor, out var leather);
        if (hasPaper) box.Color = lead.Color = paper;
        foreach (var plate in Plates)
        {
            if (hasLeather && plate.Get<Image>() is { } image) image.Color = leather;
            // Names are written in the colour of the box.
            if (!hasPaper) continue;
            if (Line(plate, "Name") is { } title) title.Color = paper;
            if (Line(plate, "Subtitle") is { } below) below.Color = paper;
        }
    }
}
