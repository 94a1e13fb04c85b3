using Newtonsoft.Json.Serialization;

namespace Everglow.Core;

/// <summary>Finds classes that a JSON text names, among the game's own only.</summary>
public sealed class TypeNameSerializationBinder : ISerializationBinder
{
    public Type BindToType(string? assemblyName, string typeName)
    {
        var type = typeof(TypeNameSerializationBinder).Assembly.GetType(typeName);
        if (type == null) Log.Error($"the game has no class '{typeName}'");
        return type!;
    }

    public void BindToName(Type serializedType, out string? assemblyName, out string? typeName) =>
        (assemblyName, typeName) = (null, serializedType.FullName);
}
