using System.Buffers;
using System.Collections.Concurrent;
using System.Reflection;
using System.Text;
using System.Text.Json;
using Newtonsoft.Json;

namespace Everglow.Core;

/// <summary>Turns messages into text and back, by the rules of the protocol.</summary>
public static class Wire
{
    const int Deepest = 4096;

    /// <summary>
    /// Members without a value stay out; what a message lacks becomes its type's default, null keeps what the constructor set.
    /// </summary>
    public static readonly JsonSerializerSettings serializersetting = new()
    {
        NullValueHandling = NullValueHandling.Ignore,
        DefaultValueHandling = DefaultValueHandling.IgnoreAndPopulate,
        DateParseHandling = DateParseHandling.None,
        MaxDepth = Deepest,
        ContractResolver = new RecordLists(),
        Error = RecordLists.Skip,
    };

    internal static readonly Newtonsoft.Json.JsonSerializer Serializer = Newtonsoft.Json.JsonSerializer.Create(serializersetting);

    /// <summary>Treats members that no class knows as faults. Our own practice server sends none; others may.</summary>
    public static bool IsStrict
    {
        set => Serializer.MissingMemberHandling = serializersetting.MissingMemberHandling = value ? MissingMemberHandling.Error
            : MissingMemberHandling.Ignore;
    }

    public static string Write(Request request)
    {
        using var text = new StringWriter();
        Serializer.Serialize(text, request);
        return text.ToString();
    }

    delegate Response? QuickReader(ReadOnlySpan<byte> message);

    static readonly ConcurrentDictionary<Type, QuickReader?> Quick = new();

    /// <summary>A message that comes very often may have its own method "Read", which returns null for what it cannot read.</summary>
    static QuickReader? FindQuick(Type type) =>
        type.GetMethod("Read", BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic, [typeof(ReadOnlySpan<byte>)])
            ?.CreateDelegate<QuickReader>();

    public static Response? Read(ReadOnlySpan<byte> message, Type type) =>
        Quick.GetOrAdd(type, FindQuick)?.Invoke(message) ?? Read(Decode(message), type);

    public static Response? Read(string text, Type type) => (Response?)ReadAny(text, type);

    /// <summary>Reads an answer of the web API, by the same rules.</summary>
    public static T? Read<T>(string text) where T : class => (T?)ReadAny(text, typeof(T));

    internal static object? ReadAny(string text, Type type)
    {
        RecordLists.Begin();
        using var reader = new MessageReader(new JsonTextReader(new StringReader(text)) { MaxDepth = Deepest,
            DateParseHandling = DateParseHandling.None, ArrayPool = Letters.Pool });
        return Serializer.Deserialize(reader, type);
    }

    /// <summary>The command of a message, read from its top level without building anything; empty when there is none.</summary>
    /// <remarks>Players write texts that may look like a command, so nothing inside a value counts.</remarks>
    public static string CommandOf(ReadOnlySpan<byte> message)
    {
        var reader = new Utf8JsonReader(message, new JsonReaderOptions { MaxDepth = Deepest });
        if (!reader.Read() || reader.TokenType != JsonTokenType.StartObject) return "";
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            bool isCommand = reader.ValueTextEquals("Cmd"u8);
            reader.Read();
            if (isCommand) return reader.TokenType == JsonTokenType.String ? reader.GetString()! : "";
            reader.Skip();
        }
        return "";
    }

    /// <summary>The message as it may be logged: without the key and the token of a sign-in.</summary>
    public static string Masked(Request request, string json)
    {
        if (request is not { Cmd: "Login", Params: { Count: 3 } p }) return json;
        return Write(new Request(request.Cmd!, ["***", p[1], "***"]));
    }

    /// <summary>Lends the reader its buffers, so that a burst of messages makes less garbage.</summary>
    sealed class Letters : IArrayPool<char>
    {
        const int Longest = 1 << 20;               // the pool would keep longer ones for every thread
        public static readonly Letters Pool = new();

        public char[] Rent(int minimumLength) =>
            minimumLength > Longest ? new char[minimumLength] : ArrayPool<char>.Shared.Rent(minimumLength);

        public void Return(char[]? array)
        {
            if (array?.Length <= Longest) ArrayPool<char>.Shared.Return(array);
        }
    }

    public static string Decode(ReadOnlySpan<byte> message) => Encoding.UTF8.GetString(message);
}
