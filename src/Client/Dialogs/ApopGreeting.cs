using Everglow.Engine.Text;
using Newtonsoft.Json.Linq;

namespace Everglow.Dialogs;

/// <summary>Shows who was spoken to, and what they say first.</summary>
public sealed class ApopGreeting : Component
{
    static int wanted;

    static ApopGreeting() => Visit.AtEnd(static () => wanted = 0);

    [Required] public TextLabel title = null!, words = null!;

    /// <summary>Shows somebody's dialog as soon as it is known.</summary>
    public static void Open(int apop)
    {
        wanted = apop;
        if (ApopData.GetApopData(apop) == null) Tellum.Instance?.sendRequest(new RequestGetApop(apop));
        else Show();
    }

    /// <summary>Shows the dialog that was asked for, if it has come.</summary>
    public static void Show()
    {
        if (Apop.IsActive || ApopData.GetApopData(wanted) is not { } dialog || Landmarks.WindowArea is not { } area) return;
        wanted = 0;
        Templates.Make("UI/ApopScreen", area.Transform)?.Get<ApopGreeting>()?.Show(dialog.Document);
    }

    void Show(JObject dialog)
    {
        title.Text = dialog.SelectToken("actors[0].name")?.ToString() ?? dialog["name"]?.ToString() ?? "";
        string said = dialog.SelectToken("panels[0].elements")?.FirstOrDefault(static element => element["text"] != null)?["text"]?.ToString()
            ?? dialog.SelectToken("actors[0].subtitle")?.ToString() ?? "";
        words.Text = said.Replace("@name", Entity.mainPlayer?.Name);
    }
}
