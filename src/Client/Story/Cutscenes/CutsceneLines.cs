namespace Everglow.Story;

/// <summary>What stands on the stage of a cutscene: a text box, an actor or the camera.</summary>
public interface IStaged
{
    /// <summary>The line that shows it as it is now, with all values, also when no page has named it yet.</summary>
    Dialogger_Command Line { get; }

    /// <param name="atOnce">Whether it stands there at once, without its movement and its shake.</param>
    void Show(Dialogger_Command line, bool atOnce = false);
}

/// <summary>The values of a "Box" line.</summary>
public static class BoxLine
{
    public const int ID = 0, X = 1, Y = 2, Scale = 3, Visible = 4, Width = 5, Height = 6, Name = 7, Text = 8, Letters = 11,
        NameGround = 12, NameInk = 13, Ground = 14, Ink = 15, Lead = 16, LeadStyle = 17, Skin = 18;

    /// <summary>How a box begins that no page has shown yet.</summary>
    public static Dialogger_Command Usual(int id) =>
        Dialogger_Command.Create($"Box{{{id}|0|-345|1|0|1.1|0.72|||0|0|38|935A36|FFF6E2|FFF9EA|2E2318|-1|0|0}}");
}

/// <summary>The values of an "Object" line, which places an actor.</summary>
public static class ActorLine
{
    public const int ID = 0, Visible = 1, Facing = 2, Order = 3, Scale = 4, X = 5, Y = 6, Z = 7,
        Motion = 8, Tint = 9, Turn = 10, Curve = 11, Active = 12;

    /// <summary>How an actor stands until a page places him: pictures fill the view, others stand side by side before them.</summary>
    public static Dialogger_Command Usual(int id, bool isPicture) =>
        Dialogger_Command.Create($"Object{{{id}|1|1|"
            + (isPicture ? "0|1.25|0|0" : $"10|2|{((id + 1) % 5 - 2) * 350}|-450") + "|0|0 0|FFFFFFFF|0|0|1}");
}

/// <summary>The values of a "Camera" line. An older short form has only five.</summary>
public static class CameraLine
{
    public const int Scale = 0, X = 1, Y = 2, Z = 3, Turn = 4, Motion = 5, Curve = 6;

    public static Dialogger_Command Usual => Dialogger_Command.Create("Camera{1|0|0|1|0|0 0|0}");

    /// <summary>The line in its long form.</summary>
    public static Dialogger_Command Complete(Dialogger_Command line) => line.Params.Count > Motion ? line
        : Dialogger_Command.Create($"Camera{{{line.GetString(3)}|{line.GetString(0)}|{line.GetString(1)}|1|0|{line.GetString(4)} 0|0}}");
}

/// <summary>How something moves to its new place, and how it shakes. It stands in one value of a line.</summary>
/// <param name="Ease">The number of the ease; 0 is at once.</param>
/// <param name="ShakeKind">1 for both ways, 2 for sideways, 3 for up and down, 0 for none.</param>
public readonly record struct Motion(float Seconds, int Ease, float ShakePower = 0, float ShakeTime = 0, int ShakeKind = 0)
{
    public static Motion Read(string text)
    {
        string[] parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        float Number(int at) => at < parts.Length ? Dialogger_Command.ReadNumber(parts[at]) : 0;
        return new(Number(0), (int)Number(1), Number(2), Number(3), (int)Number(4));
    }

    public override string ToString() => ShakeKind > 0 ? $"{Seconds} {Ease} {ShakePower} {ShakeTime} {ShakeKind}" : $"{Seconds} {Ease}";
}
