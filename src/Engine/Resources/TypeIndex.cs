/*
 * Maps simple class names to types, without loading a class until a lookup asks for its name. The
 * static constructor queues the assemblies present and a load handler queues later ones; TakeFresh
 * empties that queue while Gate is held. Add reads an assembly's metadata and files an Entry under
 * the class name and any former name. Find then walks the entries of a name, and each Entry
 * resolves its type once and remembers the result.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Everglow.Engine.Resources;

/// <summary>Finds component and data classes by name, in every loaded assembly that uses the engine.</summary>
static class TypeIndex
{
    /// <summary>
    /// Guards Known, marks and the lazy state inside the entries, so code that touches these must
    /// hold it.
    /// </summary>
    static readonly Lock Gate = new();
    static readonly Dictionary<string, List<Entry>> Known = new(StringComparer.Ordinal);
    /// <summary>
    /// Needs no Gate: the load event can come on any thread, even from a lookup that is just
    /// resolving a type.
    /// </summary>
    static readonly ConcurrentQueue<Assembly> Fresh = new();
    static string[] marks = [];
    static readonly string Engine = typeof(TypeIndex).Assembly.GetName().Name!;

    static TypeIndex()
    {
        // The handler is attached before the list is taken, so an assembly that loads in between
        // is not missed.
        AppDomain.CurrentDomain.AssemblyLoad += static (_, loaded) => Fresh.Enqueue(loaded.LoadedAssembly);
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies()) Fresh.Enqueue(assembly);
    }

    /// <summary>The marks in clips that the game reads.</summary>
    public static string[] ClipMarks
    {
        get
        {
            lock (Gate)
            {
                TakeFresh();
                return marks;
            }
        }
    }

    static void TakeFresh()
    {
        while (Fresh.TryDequeue(out var assembly)) Add(assembly);
    }

    public static Type? Component(string name) => Find(name, typeof(Scene.Component));

    /// <summary>The class of that name that derives from the given type, or null.</summary>
    public static Type? Find(string name, Type kind, Type? other = null)
    {
        lock (Gate)
        {
            TakeFresh();
            if (!Known.TryGetValue(name, out var entries)) return null;
            // Classes in different namespaces can share a name, so the first filed one that fits
            // wins. An entry whose Type is null fits no kind.
            foreach (var entry in entries)
                if (kind.IsAssignableFrom(entry.Type) && entry.Type != other) return entry.Type;
            return null;
        }
    }

    /// <summary>All names that <see cref="Find"/> knows; this loads every class.</summary>
    public static IEnumerable<string> Names(Type kind)
    {
        string[] names;
        // The keys are copied because Find may add to Known while the caller is still enumerating.
        // The query is lazy, so classes load as the result is walked.
        lock (Gate) names = [.. Known.Keys];
        return names.Where(name => Find(name, kind) != null);
    }

    // Reads the names from the metadata: loading thousands of classes would take a large part of the start-up time.
    static unsafe void Add(Assembly assembly)
    {
        if (!assembly.TryGetRawMetadata(out byte* start, out int length)) return;
        var reader = new MetadataReader(start, length);
        if (assembly != typeof(TypeIndex).Assembly && !UsesEngine(reader)) return;
        // Builds a new array instead of changing the old one, which ClipMarks may already have
        // handed out.
        if (assembly.GetCustomAttribute<ClipMarksAttribute>() is { } read) marks = [.. marks, .. read.Names];
        foreach (var handle in reader.TypeDefinitions)
        {
            var type = reader.GetTypeDefinition(handle);
            // Static classes go too, since metadata marks them abstract.
            if ((type.Attributes & (TypeAttributes.Interface | TypeAttributes.Abstract)) != 0) continue;
            string name = reader.GetString(type.Name);
            // Generic classes carry a backtick and their parameter count, as in List`1. A class
            // nested in a generic one may have none, and is turned away later by Entry.Type.
            if (name.Contains('<') || name.Contains('`')) continue;
            var entry = new Entry(assembly.ManifestModule, MetadataTokens.GetToken(handle));
            Add(name, entry);
            // The former name shares the entry, so both names lead to the same class and it is
            // resolved once.
            foreach (var attribute in type.GetCustomAttributes())
                if (FormerName(reader, reader.GetCustomAttribute(attribute)) is { } former) Add(former, entry);
        }
    }

    static bool UsesEngine(MetadataReader reader)
    {
        foreach (var handle in reader.AssemblyReferences)
            if (reader.StringComparer.Equals(reader.GetAssemblyReference(handle).Name, Engine)) return true;
        return false;
    }

    static void Add(string name, Entry entry)
    {
        if (!Known.TryGetValue(name, out var entries)) Known[name] = entries = new(1);
        entries.Add(entry);
    }

    static string? FormerName(MetadataReader reader, CustomAttribute attribute)
    {
        // The constructor is a member reference if the attribute class lives in another assembly,
        // and a method definition if it lives in this one.
        var type = attribute.Constructor.Kind == HandleKind.MemberReference
            ? reader.GetMemberReference((MemberReferenceHandle)attribute.Constructor).Parent
            : reader.GetMethodDefinition((MethodDefinitionHandle)attribute.Constructor).GetDeclaringType();
        var name = type.Kind switch
        {
            HandleKind.TypeReference => reader.GetTypeReference((TypeReferenceHandle)type).Name,
            HandleKind.TypeDefinition => reader.GetTypeDefinition((TypeDefinitionHandle)type).Name,
            _ => default,
        };
        if (!reader.StringComparer.Equals(name, nameof(FormerNameAttribute))) return null;
        var value = reader.GetBlobReader(attribute.Value);
        // Skips the two-byte prolog of the attribute blob; the first constructor argument follows
        // it.
        value.ReadUInt16();
        return value.ReadSerializedString();
    }

    sealed class Entry(Module module, int token)
    {
        Type? type;
        /// <summary>
        /// Kept apart from type, because null is also a finished result: the class was looked at
        /// and cannot be created.
        /// </summary>
        bool isLoaded;

        /// <summary>The class, if files can create instances of it.</summary>
        public Type? Type
        {
            get
            {
                if (isLoaded) return type;
                isLoaded = true;
                var found = module.ResolveType(token);
                // Needs a public constructor without parameters; structs fail at IsClass.
                return type = found.IsClass && !found.ContainsGenericParameters && found.GetConstructor([]) != null ? found : null;
            }
        }
    }
}
