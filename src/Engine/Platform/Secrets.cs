using Everglow.Engine.Scene;

namespace Everglow.Engine.Platform;

/// <summary>Where secrets of the player are kept.</summary>
public static class Secrets
{
    static ISecrets? current;

    /// <summary>The system's protected store, or memory for as long as the process lives. Scripts and tests leave the player's own alone.</summary>
    public static ISecrets Current
    {
        get => current ??= Host.Current.Options is { Mode: HostMode.Window, RealTime: true } && SecretService.Open() is { } keyring ? keyring : new InMemory();
        set => current = value;
    }

    sealed class InMemory : ISecrets
    {
        readonly Dictionary<string, string> values = [];

        public bool Lasts => false;

        public string? Read(string name) => values.GetValueOrDefault(name);

        public bool Write(string name, string value)
        {
            values[name] = value;
            return true;
        }
    }
}
