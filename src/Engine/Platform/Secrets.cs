using Everglow.Engine.Scene;

namespace Everglow.Engine.Platform;

/// <summary>Provides the places where secrets are stored.</summary>
public static class Secrets
{
    static readonly SecretFiles files = new();
    static readonly InMemory memory = new();

    /// <summary>For what somebody has chosen or was given: what the system protects for him, or memory until the game ends.</summary>
    /// <remarks>Scripts and tests do not touch the player's keyring.</remarks>
    public static ISecrets Current =>
        field ??= (Host.Current.Options is { Mode: HostMode.Window, RealTime: true } ? OfSystem() : null) ?? memory;

    /// <summary>For what the game has made up itself. Nobody uses it elsewhere, and nobody could type it again.</summary>
    /// <remarks>A keyring may be missing, locked or another desktop's, so it is not asked.</remarks>
    public static ISecrets Made => Store.IsKept ? files : memory;

    static ISecrets? OfSystem() =>
        OperatingSystem.IsWindows() ? files : OperatingSystem.IsMacOS() ? Keychain.Open() : SecretService.Open();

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
