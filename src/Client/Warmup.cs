using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Runtime.CompilerServices;
using Everglow.Social;
using Newtonsoft.Json;

namespace Everglow;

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
        foreach (var type in (Type[])[typeof(Host), typeof(Warmup), typeof(JsonConvert), typeof(nkast.Aether.Physics2D.Dynamics.World)]) Compile(type.Assembly);
        // The first line of the chat would wait for the patterns that it is compared with.
        ChatFilter.BlockedReason("Hello there");
    }

    // By its tables: reflection would keep an object for each method for good.
    static unsafe void Compile(Assembly assembly)
    {
        if (!assembly.TryGetRawMetadata(out byte* tables, out int length)) return;
        var reader = new MetadataReader(tables, length);
        foreach (var name in reader.MethodDefinitions)
        {
            var method = reader.GetMethodDefinition(name);
            var type = reader.GetTypeDefinition(method.GetDeclaringType());
            if (method.RelativeVirtualAddress == 0 || method.GetGenericParameters().Count > 0 || type.GetGenericParameters().Count > 0) continue;
            try { RuntimeHelpers.PrepareMethod(assembly.ManifestModule.ModuleHandle.GetRuntimeMethodHandleFromMetadataToken(MetadataTokens.GetToken(name))); }
            catch (Exception error) when (error is TypeLoadException or IOException or BadImageFormatException or InvalidProgramException or MissingMemberException) { }     // it is compiled when it is called, or never
        }
    }
}
