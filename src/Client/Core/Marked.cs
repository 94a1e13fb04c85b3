using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Everglow.Core;

/// <summary>Finds the fields and methods of the client that carry an attribute.</summary>
public static class Marked
{
    // By its tables: reflection would keep an object for each member that it looks at.
    public static unsafe List<MemberInfo> With<T>() where T : Attribute
    {
        var found = new List<MemberInfo>();
        var assembly = typeof(T).Assembly;
        if (!assembly.TryGetRawMetadata(out byte* tables, out int length)) return found;
        var reader = new MetadataReader(tables, length);
        int constructor = typeof(T).GetConstructors()[0].MetadataToken;
        foreach (var name in reader.CustomAttributes)
            if (reader.GetCustomAttribute(name) is var mark && MetadataTokens.GetToken(mark.Constructor) == constructor)
                found.Add(assembly.ManifestModule.ResolveMember(MetadataTokens.GetToken(mark.Parent))!);
        return found;
    }
}
