using Everglow.Engine.Text;
using Everglow.World;

namespace Everglow.Story;

/// <summary>A text of an animated film, in the player's language if the film came with it.</summary>
[ForArchives]
public sealed class LocalizableText : Component
{
    public sealed class LocalizableTextData
    {
        public string? lang;
        public List<string>? text;
    }

    /// <summary>Its place among the texts of each language.</summary>
    public int ID;
    [Required] public TextLabel TextBox = null!;

    protected override void OnStart()
    {
        if (Game.Lang == "en" || ResponseGetCinematic.CurrentCinematicData?.JsonData is not { Length: > 0 } json) return;
        var texts = Wire.Read<List<LocalizableTextData>>(json)?.Find(static one => one.lang == Game.Lang)?.text;
        if (ID >= 0 && ID < texts?.Count) TextBox.Text = texts[ID];
    }
}
