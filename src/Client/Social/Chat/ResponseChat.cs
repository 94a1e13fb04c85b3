using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Social;

public sealed class ResponseChat : Response
{
    const int Longest = 5000;              // longer lines are cut

    /// <summary>Raised for every new line, from the server or from this client.</summary>
    public static Signal<ResponseChat> ChatUpdate { get; } = new();

    public string? msg { get; set; }
    public string? Name { get; set; }
    public string? channel { get; set; }
    public int ID { get; set; }
    public bool isStaff { get; set; }
    /// <summary>Who is whispered to; in a refusal, a name that nobody has.</summary>
    public string? tName;
    /// <summary>The parts of a line of the game that players may have chosen, such as names.</summary>
    public List<string>? filled;

    public ResponseChat() => Cmd = "chatm";
    public ResponseChat(string text, string sender, string channel) => (msg, Name, this.channel) = (text, sender, channel);
    public ResponseChat(IEnumerable<string> cells) : this("All map cells:\n" + string.Join('\n', cells), "Server", "server") =>
        Cmd = "chatm";

    /// <summary>The game's own lines have no command.</summary>
    internal override bool IsRefusal => Cmd == "chatm" && "warning".Equals(channel, StringComparison.OrdinalIgnoreCase);

    public override void Execute()
    {
        if (msg?.Length > Longest) msg = msg[..Longest] + "…";
        Log.Info("Chat Message RECEIVED >> " + msg);
        // The server's message that a map does not exist ends a change of maps. A player who writes the same must not trigger this.
        bool isSaid = UIChatActions.IsPlayerChannel(channel) && !string.IsNullOrEmpty(Name);
        bool isNoMap = !isSaid && msg != null && msg.Contains("Map") && msg.Contains("does not exist");
        if (isNoMap) InputManager.EnableInput();
        if (IsRefusal || isNoMap && Cmd == "chatm") Journey.End();
        // Whoever has pressed something in a window or a talk looks there, and not into the chat.
        if ("warning".Equals(channel, StringComparison.OrdinalIgnoreCase) && !string.IsNullOrEmpty(msg)
            && GameInput.Instance.OrNull()?.AnyWindowOpen() == true && !UIManager.PlayerWatches())
            UINotify.Show(Util.NeutralizeTags(UIChatActions.TextOfGame(this)));
        ChatUpdate.Raise(this);
    }
}
