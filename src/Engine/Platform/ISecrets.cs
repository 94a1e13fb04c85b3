namespace Everglow.Engine.Platform;

/// <summary>Stores secrets such as passwords.</summary>
public interface ISecrets
{
    /// <summary>Whether secrets are still there after a restart of the game.</summary>
    bool Lasts { get; }

    string? Read(string name);
    bool Write(string name, string value);
}
