namespace Everglow.Social;

/// <summary>Where the suggested values for a parameter come from.</summary>
public enum ParamSource
{
    None, PlayerInZone, Friend, IgnoreList, Emote, CellInArea, PadInCell, PartyMember, GuildMember, KnownMap, PartyInvite, GuildInvite,
    FriendInvite, WhisperTarget,
}

public enum ParamType { Text, Integer, Decimal }

/// <summary>One parameter of a chat command.</summary>
public sealed record ChatParam(string Name, string Description, bool Required = true, bool Variadic = false,
    ParamSource Source = ParamSource.None, ParamType Type = ParamType.Text, bool SupportsQuoting = true, params string[] Options)
{
    /// <summary>Its name for players; dots show that it takes the rest of the line.</summary>
    public string Token => Variadic ? Name + "..." : Name;

    public bool IsText => Type == ParamType.Text && Source == ParamSource.None && Options.Length == 0;

    public bool IsValidValue(string value) => Type switch
    {
        ParamType.Integer => long.TryParse(value, NumberStyles.Integer, null, out _),
        ParamType.Decimal => double.TryParse(value, NumberStyles.Float, null, out _),
        _ => true,
    };
}
