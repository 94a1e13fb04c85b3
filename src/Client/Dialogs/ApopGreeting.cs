using Everglow.Engine.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Dialogs;

/// <summary>Shows who was spoken to, and what they say first.</summary>
public sealed class ApopGreeting : Component
{
    static int wanted;

    static ApopGreeting() => Visit.AtEnd(static () => wanted = 0);

    [Required] public TextLabel title = null!, words = null!;

    /// <summary>Asks the server for somebody's dialog; it opens when it arrives.</summary>
    public static void Open(int apop)
    {
        wanted = apop;
        Tellum.Instance?.sendRequest(new RequestGetApop(apop));
    }

    /// <summary>Takes what the server sent.</summary>
    public static void Receive(Dictionary<int, string> documents)
    {
        if (Apop.IsActive || !documents.TryGetValue(wanted, out string? text) || Scenes.Find("WindowList/SafeArea") is not { } area) return;
        wanted = 0;
        JObject dialog;
        try { dialog = JObject.Parse(text); }
        catch (JsonException error)
        {
            Log.Error($"a dialog cannot be read: {error.Message}");
            return;
        }
        Library.Load<Template>("UI/ApopScreen")?.Instantiate(area.Transform).Get<ApopGreeting>()?.Show(dialog);
    }

    void Show(JObject dialog)
    {
        title.Text = dialog.SelectToken("actors[0].name")?.ToString() ?? dialog["name"]?.ToString() ?? "";
        string said = dialog.SelectToken("panels[0].elements")?.FirstOrDefault(static element => element["text"] != null)?["text"]?.ToString()
            ?? dialog.SelectToken("actors[0].subtitle")?.ToString() ?? "";
        words.Text = said.Replace("@name", Entity.mainPlayer?.Name);
    }
}
