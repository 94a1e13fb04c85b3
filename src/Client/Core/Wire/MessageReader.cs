using Newtonsoft.Json;

namespace Everglow.Core;

/// <summary>Passes a text on token by token. A value of the wrong kind leaves it behind that value, so that reading can go on.</summary>
/// <remarks>
/// Text that is not JSON, and more records than any honest message has, end the message with an
/// <see cref="InvalidDataException"/>. Endless texts are cut.
/// </remarks>
sealed class MessageReader(JsonTextReader text) : JsonReader
{
    const int MostRecords = 100_000, LongestText = 1_000_000, LongestName = 500;
    /// <summary>Whoever copies or writes what has been read does so recursively, on a stack of 1 MB.</summary>
    const int MostLevels = 700;
    int records;
    bool isName;

    public override bool Read()
    {
        try
        {
            if (!text.Read())
            {
                if (text.Depth > 0) throw new InvalidDataException("it ends too early");
                SetToken(JsonToken.None);
                return false;
            }
        }
        catch (JsonReaderException error) { throw new InvalidDataException(error.Message, error); }
        if (text.Depth >= MostLevels && text.TokenType is (JsonToken.StartObject or JsonToken.StartArray)) return LeaveOut();
        if (text.TokenType == JsonToken.StartObject && ++records > MostRecords)
            throw new InvalidDataException($"it holds more than {MostRecords} records");
        object? value = text.Value;
        if (value is string words)
        {
            if (text.TokenType == JsonToken.PropertyName) isName = IsName(words);
            else value = Util.Cut(words, isName ? LongestName : LongestText);
        }
        SetToken(text.TokenType, value);
        return true;
    }

    /// <summary>Many names are kept, shown together or searched for. Nobody has one that is as long as a text.</summary>
    static bool IsName(string member) => member.EndsWith("name", StringComparison.OrdinalIgnoreCase) || member == "unm";

    bool LeaveOut()
    {
        Log.Error($"a message holds values more than {MostLevels} levels deep, which are left out");
        try { text.Skip(); }
        catch (JsonReaderException error) { throw new InvalidDataException(error.Message, error); }
        SetToken(JsonToken.Null);
        return true;
    }

    public override void Close()
    {
        base.Close();
        text.Close();
    }
}
