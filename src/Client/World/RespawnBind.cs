namespace Everglow.World;

/// <summary>Where the player respawns.</summary>
public static class RespawnBind
{
    public const string DefaultFrame = "Enter", DefaultPad = "Spawn";
    [PerVisit] static string frame = DefaultFrame, pad = DefaultPad;

    public static void Set(string? newFrame, string? newPad) =>
        (frame, pad) = (string.IsNullOrEmpty(newFrame) ? DefaultFrame : newFrame, string.IsNullOrEmpty(newPad) ? DefaultPad : newPad);

    public static string GetFrame() => frame;
    public static string GetPad() => pad;
    public static void Clear() => Set(null, null);
}
