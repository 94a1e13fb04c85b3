using System.Text;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>The whole state of a world, as it is written.</summary>
/// <param name="Version">Rises when older games would lose some of it. They copy it first.</param>
/// <param name="Time">The world's clock, and the real time that it was then.</param>
/// <param name="LastNumber">The highest number that was given out to a player, a thing or anything else.</param>
/// <param name="Pieces">What else stays, by the names of its holders.</param>
sealed record StoredWorld(int Version, long Time, DateTime At, int LastNumber, StoredAccount[] Accounts, Dictionary<string, JToken> Pieces)
{
    public const int Newest = 1;

    /// <exception cref="JsonException">It is not complete.</exception>
    public static StoredWorld Read(string file)
    {
        using var text = new JsonTextReader(new StreamReader(file, new UTF8Encoding(false, throwOnInvalidBytes: true)));
        var all = KeptRecords.Serializer().Deserialize<StoredWorld>(text);
        return all is { Accounts: not null, Pieces: not null } && all.Accounts.All(account => account is { Name: not null, Hero: not null })
            ? all : throw new JsonException("Something is missing.");
    }

    public void Write(Stream file)
    {
        using var text = new StreamWriter(file, leaveOpen: true);
        KeptRecords.Serializer().Serialize(text, this);
    }

    /// <summary>Whether nothing has happened between the two but time.</summary>
    public bool IsLike(StoredWorld? other) => other != null && LastNumber == other.LastNumber
        && Accounts.AsSpan().SequenceEqual(other.Accounts) && Pieces.Count == other.Pieces.Count
        && Pieces.All(piece => JToken.DeepEquals(piece.Value, other.Pieces.GetValueOrDefault(piece.Key)));
}

/// <summary>An account with the text of its hero, which is read when somebody asks for him.</summary>
sealed record StoredAccount(string Name, int Uid, Password? Password, JRaw Hero);
