using System.Globalization;
using System.Text;
using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>A client's message: a command and its words. Reading a missing or invalid word returns a default.</summary>
sealed record Request(string Cmd, string[] Words)
{
    const int MostWords = 2000;

    static readonly UTF8Encoding strict = new(false, true);

    public static Request? Read(byte[] bytes)
    {
        try
        {
            using var reader = new JsonTextReader(new StringReader(strict.GetString(bytes))) { MaxDepth = 16,
                DateParseHandling = DateParseHandling.None };
            if (JToken.ReadFrom(reader) is not JObject message || (string?)(message["Cmd"] as JValue) is not { Length: > 0 and < 64 } cmd)
                return null;
            string[] words = message["Params"] is JArray { Count: <= MostWords } list ? list
                .Select(w => w is JValue v ? v.ToString() : "").ToArray() : [];
            return new(cmd, words);
        }
        catch (Exception e) when (e is JsonException or ArgumentException or InvalidCastException or FormatException) { return null; }
    }

    public int Count => Words.Length;

    public string Text(int at) => Words.ElementAtOrDefault(at) ?? "";

    public int Int(int at, int otherwise = 0) =>
        int.TryParse(Text(at), NumberStyles.Integer, null, out int n) ? n : otherwise;

    /// <summary>A finite number within the size of any map; 0 for invalid values.</summary>
    public float Float(int at) =>
        float.TryParse(Text(at), NumberStyles.Float, null, out float n) && MathF.Abs(n) < 10_000 ? n : 0;
}
