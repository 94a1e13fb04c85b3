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

    Dialogger_BoxController Box => (Dialogger_BoxController)Thing!;

    protected override void OnCreated()
    {
        foreach (var row in (ReadOnlySpan<PropertyRow>)[Win_BoxNamePlate, Win_BoxNameSub])
            row.Edited.Add(() => Editor.Properties_SetNameAndSubtitle(Box, Win_BoxNamePlate.Text, Win_BoxNameSub.Text));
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
        hide.Clicked.Add(() => Editor.Properties_HideBox(Box));
    }

    protected override void Fill(Dialogger_Command line)
    {
        base.Fill(line);
        title.Text = Editor.GetBoxNamePlateNameFromID(Box.ID);
        Win_BoxNamePlate.Show(Box.nameStore);
        Win_BoxNameSub.Show(Box.subStore);
    }
}
