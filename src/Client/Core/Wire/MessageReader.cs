using Newtonsoft.Json;

namespace Everglow.Core;

/// <summary>Passes a text on token by token. A value of the wrong kind leaves it behind that value, so that reading can go on.</summary>
/// <remarks>
/// Text that is not JSON, and more records than any honest message has, end the message with an
/// <see cref="InvalidDataException"/>. Endless texts are cut.
/// </remarks>
sealed class MessageReader(JsonTextReader text) : JsonReader
{
    const int MostRecords = 100_000, LongestText = 1_000_000;
    int records;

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
        if (text.TokenType == JsonToken.StartObject && ++records > MostRecords)
            throw new InvalidDataException($"it holds more than {MostRecords} records");
        SetToken(text.TokenType, text.Value is string { Length: > LongestText } endless ? endless[..LongestText] : text.Value);
        return true;
    }

    public override void Close()
    {
        base.Close();
        text.Close();
    }
}
