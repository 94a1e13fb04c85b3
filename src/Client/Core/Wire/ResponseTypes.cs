namespace Everglow.Core;

/// <summary>Which class reads and handles which message of the game server: each names its command when it is created.</summary>
public static class ResponseTypes
{
    static Task<Dictionary<string, Type>>? types;

    /// <summary>The class of a command, or null; case counts.</summary>
    public static Type? Get(string cmd) => types?.Result.GetValueOrDefault(cmd);

    /// <summary>Builds the table once, when the socket client starts, on another thread.</summary>
    public static void Generate()
    {
        if (types != null)
        {
            Log.Warning(">>> WARNING >>> Response Types already generated! ");
            return;
        }
        types = Task.Run(static () =>
        {
            var found = new Dictionary<string, Type>(StringComparer.Ordinal);
            foreach (var type in typeof(Response).Assembly.GetTypes())
                if (type.IsSubclassOf(typeof(Response)) && type.GetConstructor([]) is { } create)
                    found.Add(((Response)create.Invoke(null)).Cmd, type);
            return found;
        });
    }
}
