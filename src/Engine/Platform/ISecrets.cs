namespace Everglow.Engine.Platform;

/// <summary>Stores secrets such as passwords, if possible in the system's keyring.</summary>
public interface ISecrets
{
    /// <summary>Whether secrets are still there after a restart of the game.</summary>
    bool Lasts { get; }

    string? Read(string name);
    bool Write(string name, string value);
}
