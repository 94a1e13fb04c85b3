using Everglow.Engine.Scene;

namespace Everglow.Engine.Platform;

/// <summary>Provides the place where secrets of the player are stored.</summary>
public static class Secrets
{
    static ISecrets? current;

    /// <summary>The system's keyring, or memory until the game ends. Scripts and tests do not touch the player's keyring.</summary>
    public static ISecrets Current
    {
        get => current ??= Host.Current.Options is { Mode: HostMode.Window, RealTime: true } && SecretService.Open() is { } keyring
            ? keyring : new InMemory();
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
