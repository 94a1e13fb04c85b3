namespace Everglow.Engine.Platform;

/// <summary>The system's protected store.</summary>
public interface ISecrets
{
    /// <summary>Whether what is written is still there when the game is started again.</summary>
    bool Lasts { get; }

    string? Read(string name);
    bool Write(string name, string value);
}
