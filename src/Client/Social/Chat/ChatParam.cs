namespace Everglow.Social;

/// <summary>Where the values come from that are offered for a parameter.</summary>
public enum ParamSource
{
    None, PlayerInZone, Friend, IgnoreList, Emote, CellInArea, PadInCell, PartyMember, GuildMember, KnownMap, PartyInvite, GuildInvite, FriendInvite, WhisperTarget,
}

public enum ParamType { Text, Integer, Decimal }

/// <summary>One value that a chat command takes.</summary>
public sealed record ChatParam(string Name, string Description, bool Required = true, bool Variadic = false,
    ParamSource Source = ParamSource.None, ParamType Type = ParamType.Text, bool SupportsQuoting = true, params string[] Options)
{
    /// <summary>Its name as players see it; dots say that the rest of the line belongs to it.</summary>
    public string Token => Variadic ? Name + "..." : Name;

    public bool IsValidValue(string value) => Type switch
    {
        ParamType.Integer => long.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out _),
        ParamType.Decimal => double.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out _),
        _ => true,
    };
}
