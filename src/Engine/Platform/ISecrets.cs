namespace Everglow.Engine.Platform;

/// <summary>The system's protected store.</summary>
public interface ISecrets
{
    string? Read(string name);
    bool Write(string name, string value);
}
