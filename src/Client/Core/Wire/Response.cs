namespace Everglow.Core;

/// <summary>A message from the game server: its public fields are the message's members.</summary>
public class Response
{
    static readonly HashSet<string> Unplayed = [];

    public string Cmd = "Null";

    /// <summary>Whether it says why a request is not carried out, but not which one.</summary>
    internal virtual bool IsRefusal => false;

    /// <summary>Carries the message out, on the main thread, in the order of arrival.</summary>
    public virtual void Execute()
    {
        if (Unplayed.Add(Cmd)) Log.Warning($"'{Cmd}' changes nothing yet");
    }

    public string GetCommand() => Cmd;
}
