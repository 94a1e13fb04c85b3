using System.Reflection;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Component and data classes by their name, from every loaded assembly that uses the engine.</summary>
static class TypeIndex
{
    static readonly Lock Gate = new();
    static Dictionary<string, List<Type>>? known;

    static TypeIndex() => AppDomain.CurrentDomain.AssemblyLoad += (_, _) => known = null;

    public static Type? Component(string name) => Find(name, typeof(Component));

    /// <summary>The class of that name that fits, or null.</summary>
    public static Type? Find(string name, Type kind)
    {
        if (!Known.TryGetValue(name, out var types)) return null;
        foreach (var type in types)
            if (kind.IsAssignableFrom(type)) return type;
        return null;
    }

    public static IEnumerable<string> Names(Type kind) =>
        Known.Where(entry => entry.Value.Any(kind.IsAssignableFrom)).Select(entry => entry.Key);

    static Dictionary<string, List<Type>> Known
    {
        get
        {
            if (known is { } ready) return ready;
            lock (Gate) return known = Build();
        }
    }

    static Dictionary<string, List<Type>> Build()
    {
        var found = new Dictionary<string, List<Type>>(StringComparer.Ordinal);
        var engine = typeof(TypeIndex).Assembly;
        string name = engine.GetName().Name!;
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (assembly.IsDynamic || assembly != engine && !assembly.GetReferencedAssemblies().Any(used => used.Name == name)) continue;
            foreach (var type in assembly.GetTypes())
            {
                if (!type.IsClass || type.IsAbstract || type.ContainsGenericParameters || type.Name[0] == '<') continue;
                if (type.GetConstructor([]) == null) continue;
                Add(type.Name, type);
                if (!type.IsDefined(typeof(FormerNameAttribute), false)) continue;
                foreach (var former in type.GetCustomAttributes<FormerNameAttribute>()) Add(former.Name, type);
            }
        }
        return found;

        void Add(string key, Type type)
        {
            if (!found.TryGetValue(key, out var types)) found[key] = types = new(1);
            types.Add(type);
        }
    }
}
