namespace Everglow.Social;

/// <summary>What the whole game says to and asks of the chat.</summary>
public static class UIChat
{
    static string promptName = "", promptText = "";

    /// <summary>What stands before a line that is whispered to somebody.</summary>
    public static string WhisperPrompt(string name)
    {
        if (name != promptName || promptText == "") (promptName, promptText) = (name, $"To {DisplayName(name)}: ");
        return promptText;
    }

    /// <summary>A name as players read it; one that begins with a digit stays as it is.</summary>
    public static string DisplayName(string name) => name == "" || char.IsAsciiDigit(name[0]) ? name : CultureInfo.CurrentCulture.TextInfo.ToTitleCase(name);

    /// <summary>Shows a line of this client's own on a channel.</summary>
    public static void sendMessage(string text, string channel) => new ResponseChat(text, "", channel).Execute();
}
