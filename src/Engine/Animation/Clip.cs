using Everglow.Engine.Resources;

namespace Everglow.Engine.Animation;

/// <summary>A named moment of a clip, for code that reads it.</summary>
public readonly record struct Mark(float Time, string Name);

/// <summary>Calls a bindable method of the animator's object at a moment of the clip; written "Class.Method".</summary>
public readonly record struct ClipCall(float Time, string Method, string? Argument);

/// <summary>An animation of an object and its children.</summary>
public sealed class Clip(string name, float length)
{
    /// <summary>Its file's name without folders.</summary>
    public string Name { get; } = name;
    /// <summary>Seconds.</summary>
    public float Length { get; } = length;
    /// <summary>Frames per second that it was drawn for, for code that counts frames.</summary>
    public float FrameRate { get; init; } = 60;
    public IReadOnlyList<Track> Tracks { get => TrackArray; init => TrackArray = [.. value]; }
    internal Track[] TrackArray { get; private init; } = [];
    /// <summary>In order of time.</summary>
    public IReadOnlyList<Mark> Marks { get; init; } = [];
    /// <summary>In order of time.</summary>
    public IReadOnlyList<ClipCall> Calls { get; init; } = [];

    internal static Clip Read(FileElement root)
    {
        var tracks = new List<Track>();
        foreach (var track in root.All(nameof(Track))) track.Try(() => Track.Read(track, tracks));
        return new(root.FileName, root.Number(nameof(Length)))
        {
            FrameRate = root.Number(nameof(FrameRate), 60),
            Tracks = tracks,
            Marks = [.. root.All(nameof(Mark)).Select(ReadMark).OrderBy(mark => mark.Time)],
            Calls = [.. root.All("Call").Select(ReadCall).OfType<ClipCall>().OrderBy(call => call.Time)],
        };
    }

    static Mark ReadMark(FileElement mark)
    {
        string name = mark.Text("name");
        if (name != "" && TypeIndex.ClipMarks is { Length: > 0 } known && !known.Contains(name))
            mark.Fault($"nobody reads the mark '{name}'.{Suggest.From(name, known)}");
        return new(mark.Number("at"), name);
    }

    static ClipCall? ReadCall(FileElement call)
    {
        string method = call.Text("method"), name = method[(method.IndexOf('.') + 1)..];
        float time = call.Number("at");
        string? argument = call.Find("arg");
        if (name == method || TypeIndex.Component(method[..^(name.Length + 1)]) is not { } type)
            call.Fault($"'{method}' names no component");
        else if (BoundMethod.Find(type, name) == null)
            call.Fault($"{type.Name} has no bindable method '{name}'.{Suggest.From(name, BoundMethod.Names(type))}");
        else if (call.MayUse(type)) return new(time, method, argument);
        else call.Fault($"archives may not use {type.Name}; take it out");
        return null;
    }
}
