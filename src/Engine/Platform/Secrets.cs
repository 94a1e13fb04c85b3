namespace Everglow.Engine.Platform;

/// <summary>Where secrets of the player are kept.</summary>
public static class Secrets
{
    /// <summary>The system's protected store, or memory for as long as the process lives.</summary>
    public static ISecrets Current { get; set; } = new InMemory();

    sealed class InMemory : ISecrets
    {
        readonly Dictionary<string, string> values = [];

        public string? Read(string name) => values.GetValueOrDefault(name);

        public bool Write(string name, string value)
        {
            values[name] = value;
            return true;
        }
    }
}
