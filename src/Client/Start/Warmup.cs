using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Runtime.CompilerServices;
using Everglow.SignIn;
using Everglow.Social;
using Newtonsoft.Json;

namespace Everglow.Start;

/// <summary>Compiles the game's methods on another thread while the player signs in.</summary>
/// <remarks>In the world the first call of each would delay a frame.</remarks>
public static class Warmup
{
    static readonly Thread Worker = new(CompileAll) { IsBackground = true, Priority = ThreadPriority.Lowest, Name = "Warmup" };

    /// <summary>The compiling thread; the first call starts it.</summary>
    public static Thread Begin()
    {
        if ((Worker.ThreadState & ThreadState.Unstarted) != 0) Worker.Start();
        return Worker;
    }

    static void CompileAll()
    {
        Ahead.Try(ReadChatCommands);
        foreach (var type in (Type[])[typeof(Host), typeof(Warmup)]) Ahead.Try(() => Compile(type.Assembly, true));
        foreach (var type in (Type[])[typeof(JsonConvert), typeof(nkast.Aether.Physics2D.Dynamics.World)])
            Ahead.Try(() => Compile(type.Assembly, false));
        Ahead.Try(UIServerButton.PrepareArrival);
        Ahead.Try(FilterChat);
    }

    /// <summary>The arrival in the world asks for them.</summary>
    static void ReadChatCommands() => _ = UIChatActions.Handlers;

    /// <summary>The first line of the chat would have to wait for regular expressions, and the first foreign one for tables.</summary>
    static void FilterChat() => ChatFilter.BlockedReason("Hello, señor Мир");

    // Reads the metadata tables: reflection would keep an object for each method for good.
    static unsafe void Compile(Assembly assembly, bool withGenerics)
    {
        if (!assembly.TryGetRawMetadata(out byte* tables, out int length)) return;
        var reader = new MetadataReader(tables, length);
        var module = assembly.ManifestModule.ModuleHandle;
        foreach (var name in reader.MethodDefinitions)
        {
            var method = reader.GetMethodDefinition(name);
            var type = reader.GetTypeDefinition(method.GetDeclaringType());
            if (method.RelativeVirtualAddress != 0 && method.GetGenericParameters().Count == 0 && type.GetGenericParameters().Count == 0)
                Compile(module, name);
        }
        if (!withGenerics) return;
        // Generic methods are compiled for each value type that the assembly uses them with.
        for (int row = 1; row <= reader.GetTableRowCount(TableIndex.MethodSpec); row++)
            Compile(module, MetadataTokens.EntityHandle(TableIndex.MethodSpec, row));
        foreach (var name in reader.MemberReferences)
            if (reader.GetMemberReference(name) is var member && member.GetKind() == MemberReferenceKind.Method
                && (TableIndex)member.Parent.Kind == TableIndex.TypeSpec)
                Compile(module, name);
        for (int row = 1; row <= reader.GetTableRowCount(TableIndex.TypeSpec); row++)
            CompileHelpers(module, MetadataTokens.EntityHandle(TableIndex.TypeSpec, row));
    }

    static void Compile(ModuleHandle module, EntityHandle name) =>
        Try(() => Compile(module.ResolveMethodHandle(MetadataTokens.GetToken(name))));

    /// <summary>Compiles the internal methods of generic collections of such value types; the assembly's tables do not list them.</summary>
    static void CompileHelpers(ModuleHandle module, EntityHandle name) => Try(() =>
    {
        var type = Type.GetTypeFromHandle(module.ResolveTypeHandle(MetadataTokens.GetToken(name)))!;
        if (!type.IsConstructedGenericType || type.ContainsGenericParameters
            || !Array.Exists(type.GenericTypeArguments, static of => of.IsValueType))
            return;
        foreach (var method in type.GetMethods(BindingFlags.Instance | BindingFlags.Static | BindingFlags.NonPublic
            | BindingFlags.DeclaredOnly))
            if (!method.IsAbstract && !method.IsGenericMethod && !method.Name.Contains('.'))
                Compile(method.MethodHandle, Array.ConvertAll(type.GenericTypeArguments, static of => of.TypeHandle));
    });

    static void Compile(RuntimeMethodHandle method, RuntimeTypeHandle[]? of = null)
    {
        // Without a function pointer PrepareMethod skips virtual methods and implementations of interfaces.
        method.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method, of);
    }

    static void Try(Action compile)
    {
        try { compile(); }
        // Such a method is compiled when it is called. Some exist only for certain type arguments.
        catch (Exception error) when (error is TypeLoadException or IOException or BadImageFormatException or InvalidProgramException
            or MissingMemberException
            or ArgumentException or InvalidOperationException) { }
    }
}
