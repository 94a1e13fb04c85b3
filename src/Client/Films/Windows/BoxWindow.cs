using Everglow.Editing;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The properties of a text box.</summary>
public sealed class BoxWindow : StagedWindow
{
    /// <summary>Out of sight, below the page.</summary>
    const string Away = "-1000";

    [Required] public PropertyRow speaker = null!, subtitle = null!, speech = null!;
    [Required] public PropertyRow place = null!, size = null!, scale = null!, skin = null!;
    [Required] public PropertyRow ground = null!, ink = null!, nameGround = null!, nameInk = null!;
    [Required] public Button hide = null!;

    protected override void OnCreated()
    {
        foreach (var row in (ReadOnlySpan<PropertyRow>)[speaker, subtitle]) row.Edited.Add(Name);
        Bind(speech, BoxLine.Text);
        Bind(place, BoxLine.X, BoxLine.Y);
        Bind(size, BoxLine.Width, BoxLine.Height);
        Bind(scale, BoxLine.Scale);
        Bind(skin, BoxLine.Skin);
        Bind(ground, BoxLine.Ground);
        Bind(ink, BoxLine.Ink);
        Bind(nameGround, BoxLine.NameGround);
        Bind(nameInk, BoxLine.NameInk);
        var usual = BoxLine.Usual(0);
        ground.SetUsual(usual.GetString(BoxLine.Ground));
        ink.SetUsual(usual.GetString(BoxLine.Ink));
        nameGround.SetUsual(usual.GetString(BoxLine.NameGround));
        nameInk.SetUsual(usual.GetString(BoxLine.NameInk));
        hide.Clicked.Add(() => Set((BoxLine.X, "0"), (BoxLine.Y, Away)));
    }

    void Name() => Set((BoxLine.Name, subtitle.Text == "" ? speaker.Text : $"{speaker.Text}\n{subtitle.Text}"));

    /// <summary>What a text box is called in the editor: its number, and who speaks.</summary>
    public static string NameOf(Dialogger_Command box) => $"B{box.GetInt(BoxLine.ID)} ({box.GetString(BoxLine.Name).Split('\n')[0]})";

    protected override void Fill(Dialogger_Command line)
    {
        base.Fill(line);
        string[] names = line.GetString(BoxLine.Name).Split('\n', 2);
        title.Text = NameOf(line);
        speaker.Show(names[0]);
        subtitle.Show(names.ElementAtOrDefault(1) ?? "");
    }
}
