/*
 * Collects the values offered for a chat command's parameter, read afresh from the game's lists on
 * each call. GetParamValueSuggestions takes one of two paths: most sources go through Names into a
 * single group without a heading, while sources for reaching other players go through Players,
 * which builds several headed groups. Both paths pass through FilterSortCap, which drops nulls and
 * cuts the list to the limit.
 */
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Settings;
using Everglow.World;

namespace Everglow.Social;

/// <summary>A value for a parameter; for players with their relation, if it is not that of their group.</summary>
public readonly record struct ValueSuggestion(string Value, string? Label = null);

/// <summary>Values with a heading.</summary>
public sealed record ValueGroup(string Label, List<ValueSuggestion> Values);

/// <summary>Finds values for the parameters of chat commands.</summary>
public static class ValueSuggestions
{
    const string Offline = "Offline";

    /// <param name="context">The first value of the line, for pads, which belong to a cell.</param>
    public static List<ValueGroup> GetParamValueSuggestions(ParamSource source, string typedPrefix, int max, string? context = null)
    {
        // Names has no case for these five, so without this branch they would yield nothing.
        if (source is ParamSource.PlayerInZone or ParamSource.PartyInvite or ParamSource.GuildInvite or ParamSource.FriendInvite
            or ParamSource.WhisperTarget)
            return Players(source, typedPrefix, max);
        var values = FilterSortCap(Names(source, context), typedPrefix, max).ConvertAll(static name => new ValueSuggestion(name));
        // An empty list means that nothing fits; a group never comes without values.
        return values.Count == 0 ? [] : [new("", values)];
    }

    /// <summary>
    /// A missing emote manager, area, cell or guild gives an empty sequence, and so does a source
    /// without a case here.
    /// </summary>
    static IEnumerable<string?> Names(ParamSource source, string? context) => source switch
    {
        ParamSource.Friend => FriendsList.All.Select(static friend => friend.Name),
        ParamSource.IgnoreList => SettingsManager.ignoreList,
        ParamSource.Emote => EmoteManager.Instance?.emotes.Select(static emote => emote.slashCommand.TrimStart('/')) ?? [],
        ParamSource.CellInArea => Area.currentArea?.Cells.Keys ?? Enumerable.Empty<string>(),
        ParamSource.PadInCell => context != null && Area.currentArea?.Cells.GetValueOrDefault(context) is { } cell ? cell.PadNames : [],
        ParamSource.PartyMember => Party.MemberNames,
        ParamSource.GuildMember => GuildMembers(IsHere),
        ParamSource.KnownMap => SettingsManager.knownMaps,
        _ => [],
    };

    static IEnumerable<string?> GuildMembers(Predicate<string?> isReachable) =>
        Guild.Mine?.Users.Values.Where(member => isReachable(member.Server)).Select(static member => member.userName) ?? [];

    /// <summary>
    /// A null or blank server fails at the length pattern, before anything is compared.
    /// </summary>
    static bool IsHere(string? server) =>
        server?.Trim() is { Length: > 0 } name && !Same(name, Offline) && Same(name, Game.serverName.Trim());
    /// <summary>
    /// Without login data the last comparison is null == true, hence false, and only members of
    /// this server count.
    /// </summary>
    static bool IsOnline(string? server) =>
        IsHere(server) || server?.Trim() is { Length: > 0 } name && !Same(name, Offline)
            && SessionState.LoginData?.servers?.Exists(one => Same(one.Name?.Trim(), name)) == true;
    static bool Same(string? a, string? b) => string.Equals(a, b, StringComparison.OrdinalIgnoreCase);

    /// <summary>Names that begin as typed, in order.</summary>
    public static List<string> FilterSortCap(IEnumerable<string?> names, string typedPrefix, int max) =>
        [.. names.OfType<string>().Where(name => name != "" && name.StartsWith(typedPrefix, StringComparison.OrdinalIgnoreCase))
            .Distinct(StringComparer.OrdinalIgnoreCase)
            .Order(NameComparer.Default).Take(max)];

    static HashSet<string> NameSet(IEnumerable<string?> names) => names.OfType<string>().ToHashSet(StringComparer.OrdinalIgnoreCase);

    /// <summary>Everybody stands in the first group that he belongs to; nobody is invited into what he is in already.</summary>
    static List<ValueGroup> Players(ParamSource source, string typedPrefix, int max)
    {
        // Applies to guild and friends only; party and zone names are taken whatever their server.
        Predicate<string?> isReachable = source == ParamSource.WhisperTarget ? IsOnline : IsHere;
        var inZone = Entity.AllPlayers().Select(static player => player.Name).ToList();
        var friends = NameSet(FriendsList.All.Select(static friend => friend.Name));
        // Takes members on any server, since this set only decides the relation shown.
        var guildmates = NameSet(GuildMembers(static _ => true));
        var zone = NameSet(inZone);
        // The first match wins, so a friend who is also a guildmate is "Friend". "Party" needs no
        // test: a name found in none of the three sets can only come from the party list.
        string PlayerRelation(string name) =>
            friends.Contains(name) ? "Friend" : guildmates.Contains(name) ? "Guildmate" : zone.Contains(name) ? "In Area" : "Party";
        (string Label, string Own, IEnumerable<string?> Names, ParamSource Without)[] all =
        [
            (ChatCommandCatalog.PartyGroup, "Party", Party.MemberNames, ParamSource.PartyInvite),
            (ChatCommandCatalog.PlayersInZoneGroup, "In Area", inZone, ParamSource.None),
            (ChatCommandCatalog.GuildGroup, "Guildmate", GuildMembers(isReachable), ParamSource.GuildInvite),
            (ChatCommandCatalog.FriendsGroup, "Friend",
                FriendsList.All.Where(friend => isReachable(friend.Server)).Select(static friend => friend.Name), ParamSource.FriendInvite),
        ];
        // Starting with the player's own name keeps him out of his own suggestions.
        var (groups, listed) = (new List<ValueGroup>(), NameSet([Entity.mainPlayer?.Name]));
        foreach (var (label, own, names, without) in all)
        {
            if (without == source) continue;
            var fresh = FilterSortCap(names.Where(name => name != null && !listed.Contains(name)), typedPrefix, max);
            if (fresh.Count == 0) continue;
            listed.UnionWith(fresh);
            // The limit is shared by all groups: with 10 allowed and 4 found in the party, 6
            // remain. At 0 the later groups come out empty and are skipped.
            max -= fresh.Count;
            // In the party group a friend gets the label "Friend", but somebody who is only a
            // party member gets null, as the heading says it already.
            groups.Add(new(label, fresh.ConvertAll(name =>
                new ValueSuggestion(name, PlayerRelation(name) is var relation && relation == own ? null : relation))));
        }
        return groups;
    }
}
