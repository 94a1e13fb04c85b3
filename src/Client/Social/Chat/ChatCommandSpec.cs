namespace Everglow.Social;

/// <summary>The description of a chat command. Its aliases share it.</summary>
public sealed class ChatCommandSpec(string name, string description, int access, params ChatParam[] parameters)
{
    public string Name => name;
    public string Description => description;
    /// <summary>The access level that a player needs to see it among the suggestions.</summary>
    public int Access => access;
    public ChatParam[] Params => parameters;
    public string Category { get; init; } = "";
    /// <summary>Whether choosing it from the suggestions sends it at once.</summary>
    public bool SubmitOnSelect { get; init; }
    /// <summary>Whether the server gets the player's target as the last word.</summary>
    public bool SendsTarget { get; init; }

    /// <summary>Whether any text may follow it, and not only names, numbers and the like.</summary>
    public bool TakesText => parameters is [] || Array.Exists(parameters, static parameter => parameter.IsText);

    public bool HasRequiredParams => Array.Exists(parameters, parameter => parameter.Required);

    public string BuildRowHint()
    {
        string tokens = string.Join(" ", parameters.Select(parameter => parameter.Token));
        return tokens == "" ? description : description == "" ? tokens : $"{tokens} - {description}";
    }
}
