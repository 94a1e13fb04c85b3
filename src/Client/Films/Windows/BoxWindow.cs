using Everglow.Editing;
using Everglow.Engine.Ui;
using Everglow.Story;

namespace Everglow.Films;

/// <summary>The properties of a text box.</summary>
public sealed class BoxWindow : StagedWindow
{
    [Required] public PropertyRow Win_BoxNamePlate = null!, Win_BoxNameSub = null!, Win_BoxBody = null!;
    [Required] public PropertyRow place = null!, size = null!, Win_BoxScale_Z = null!, Win_BoxSkin = null!;
    [Required] public PropertyRow ground = null!, ink = null!, nameGround = null!, nameInk = null!;
    [Required] public Button hide = null!;

    protected override void OnCreated()
    {
        foreach (var row in (ReadOnlySpan<PropertyRow>)[Win_BoxNamePlate, Win_BoxNameSub]) row.Edited.Add(SetNameAndSubtitle);
        Bind(Win_BoxBody, BoxLine.Text);
        Bind(place, BoxLine.X, BoxLine.Y);
        Bind(size, BoxLine.Width, BoxLine.Height);
        Bind(Win_BoxScale_Z, BoxLine.Scale);
        Bind(Win_BoxSkin, BoxLine.Skin);
        Bind(ground, BoxLine.Ground);
        Bind(ink, BoxLine.Ink);
        Bind(nameGround, BoxLine.NameGround);
        Bind(nameInk, BoxLine.NameInk);
        var usual = BoxLine.Usual(0);
        ground.SetUsual(usual.GetString(BoxLine.Ground));
        ink.SetUsual(usual.GetString(BoxLine.Ink));
        nameGround.SetUsual(usual.GetString(BoxLine.NameGround));
        nameInk.SetUsual(usual.GetString(BoxLine.NameInk));
        hide.Clicked.Add(() => Editor.Properties_HideBox(Thing!));
    }

    void SetNameAndSubtitle() =>
        Set((BoxLine.Name, Win_BoxNameSub.Text == "" ? Win_BoxNamePlate.Text : $"{Win_BoxNamePlate.Text}\n{Win_BoxNameSub.Text}"));

    /// <summary>What a text box is called in the editor: its number, and who speaks.</summary>
    public static string NameOf(Dialogger_Command box) => $"B{box.GetInt(BoxLine.ID)} ({box.GetString(BoxLine.Name).Split('\n')[0]})";

    protected override void Fill(Dialogger_Command line)
    {
        base.Fill(line);
        string[] names = line.GetString(BoxLine.Name).Split('\n', 2);
        title.Text = NameOf(line);
        Win_BoxNamePlate.Show(names[0]);
        Win_BoxNameSub.Show(names.ElementAtOrDefault(1) ?? "");
    }
}
