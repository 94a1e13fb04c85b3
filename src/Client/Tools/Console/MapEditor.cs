using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Tools;

/// <summary>Puts a monster into the map.</summary>
[Window("UI/MapEditor", Access = Access.Staff)]
public sealed class MapEditor : UIWindow
{
    [Required] public TextInput MonID = null!;

    [Bindable]
    public void InsertMonClick()
    {
        // Commands about monsters name the targeted one and its pad first, and here there is none.
        if (Util.IsInt(MonID.Text)) Tellum.Instance?.sendRequest(new RequestCmd("dbspawn", ["", "", "", "0", MonID.Text]));
    }
}
