using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Runtime.CompilerServices;
using Everglow.SignIn;
using Everglow.Social;
using Newtonsoft.Json;

namespace Everglow.Start;

/// <summary>Compiles the game's methods while the player signs in, beside the game. In the world each first call would hold a frame.</summary>
public static class Warmup
{
    static readonly Thread Worker = new(CompileAll) { IsBackground = true, Priority = ThreadPriority.Lowest, Name = "Warmup" };

    /// <summary>The thread that does it; the first call starts it.</summary>
    public static Thread Begin()
    {
        if ((Worker.ThreadState & ThreadState.Unstarted) != 0) Worker.Start();
        return Worker;
    }

    static void CompileAll()
    {
        foreach (var type in (Type[])[typeof(Host), typeof(Warmup)]) Compile(type.Assembly, true);
        foreach (var type in (Type[])[typeof(JsonConvert), typeof(nkast.Aether.Physics2D.Dynamics.World)]) Compile(type.Assembly, false);
        UIServerButton.PrepareArrival();
        // The first line of the chat would wait for the patterns that it is compared with.
        ChatFilter.BlockedReason("Hello there");
    }

    // By its tables: reflection would keep an object for each method for good.
    static unsafe void Compile(Assembly assembly, bool withGenerics)
    {
        if (!assembly.TryGetRawMetadata(out byte* tables, out int length)) return;
        var reader = new MetadataReader(tables, length);
        var module = assembly.ManifestModule.ModuleHandle;
        foreach (var name in reader.MethodDefinitions)
        {
            var method = reader.GetMethodDefinition(name);
            var type = reader.GetTypeDefinition(method.GetDeclaringType());
            if (method.RelativeVirtualAddress != 0 && method.GetGenericParameters().Count == 0 && type.GetGenericParameters().Count == 0) Compile(module, name);
        }
        if (!withGenerics) return;
        // Generic methods are compiled for each kind of value that the assembly uses them with.
        for (int row = 1; row <= reader.GetTableRowCount(TableIndex.MethodSpec); row++) Compile(module, MetadataTokens.EntityHandle(TableIndex.MethodSpec, row));
        foreach (var name in reader.MemberReferences)
            if (reader.GetMemberReference(name) is var member && member.GetKind() == MemberReferenceKind.Method && (TableIndex)member.Parent.Kind == TableIndex.TypeSpec)
                Compile(module, name);
        for (int row = 1; row <= reader.GetTableRowCount(TableIndex.TypeSpec); row++) CompileHelpers(module, MetadataTokens.EntityHandle(TableIndex.TypeSpec, row));
    }

    static void Compile(ModuleHandle module, EntityHandle name) => Try(() => Compile(module.ResolveMethodHandle(MetadataTokens.GetToken(name))));

    /// <summary>Compiles what lists and tables of such values call in themselves, and nobody else names.</summary>
    static void CompileHelpers(ModuleHandle module, EntityHandle name) => Try(() =>
    {
        var type = Type.GetTypeFromHandle(module.ResolveTypeHandle(MetadataTokens.GetToken(name)))!;
        if (!type.IsConstructedGenericType || type.ContainsGenericParameters || !Array.Exists(type.GenericTypeArguments, static of => of.IsValueType)) return;
        foreach (var method in type.GetMethods(BindingFlags.Instance | BindingFlags.Static | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            if (!method.IsAbstract && !method.IsGenericMethod && !method.Name.Contains('.')) Compile(method.MethodHandle, Array.ConvertAll(type.GenericTypeArguments, static of => of.TypeHandle));
    });

    static void Compile(RuntimeMethodHandle method, RuntimeTypeHandle[]? of = null)
    {
        // Without an address of their own, methods that may be overridden or that an interface asks for are passed over.
        method.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method, of);
    }

    static void Try(Action compile)
    {
        try { compile(); }
        // It is compiled when it is called, or never. Some only exist for a kind of value that the caller chooses.
        catch (Exception error) when (error is TypeLoadException or IOException or BadImageFormatException or InvalidProgramException or MissingMemberException
            or ArgumentException or InvalidOperationException) { }
    }
}
