using System.Globalization;
using System.Xml.Linq;

namespace Everglow.Engine.Animation;

/// <summary>A moment of a clip with a name, for code that reads it.</summary>
public readonly record struct Mark(float Time, string Name);

/// <summary>A moment of a clip at which a bindable method of the animator's object is called, "Class.Method".</summary>
public readonly record struct ClipCall(float Time, string Method, string? Argument);

/// <summary>How an object and what lies below it move over some time.</summary>
public sealed class Clip(string name, float length)
{
    /// <summary>Its file's name without folders.</summary>
    public string Name { get; } = name;
    /// <summary>Seconds.</summary>
    public float Length { get; } = length;
    /// <summary>Pictures a second it was drawn for, for code that counts them.</summary>
    public float FrameRate { get; init; } = 60;
    public IReadOnlyList<Track> Tracks { get => TrackArray; init => TrackArray = [.. value]; }
    internal Track[] TrackArray { get; private init; } = [];
    /// <summary>In order of time.</summary>
    public IReadOnlyList<Mark> Marks { get; init; } = [];
    /// <summary>In order of time.</summary>
    public IReadOnlyList<ClipCall> Calls { get; init; } = [];

    internal static Clip Read(Stream file, string name)
    {
        var root = XDocument.Load(file).Root!;
        if (root.Name != nameof(Clip)) throw new FormatException($"'{name}' is no clip but a {root.Name}");
        var tracks = new List<Track>();
        foreach (var track in root.Elements("Track"))
            Track.Read((string?)track.Attribute("path") ?? "", Text(track, "set"), (string?)track.Attribute("keys"), (string?)track.Attribute("steps"), tracks);
        return new(name[(name.LastIndexOf('/') + 1)..], Number(root, "Length"))
        {
            FrameRate = root.Attribute("FrameRate") == null ? 60 : Number(root, "FrameRate"),
            Tracks = tracks,
            Marks = [.. root.Elements("Mark").Select(mark => new Mark(Number(mark, "at"), Text(mark, "name"))).OrderBy(mark => mark.Time)],
            Calls = [.. root.Elements("Call").Select(call => new ClipCall(Number(call, "at"), Text(call, "method"), (string?)call.Attribute("arg"))).OrderBy(call => call.Time)],
        };
    }

    internal static string Text(XElement from, string name) =>
        (string?)from.Attribute(name) ?? throw new FormatException($"{from.Name} lacks '{name}'");

    internal static float Number(XElement from, string name) =>
        float.TryParse(Text(from, name), NumberStyles.Float, CultureInfo.InvariantCulture, out float number) ? number
            : throw new FormatException($"{from.Name}: '{Text(from, name)}' is no number");
}
