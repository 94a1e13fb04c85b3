using System.Reflection;
using System.Runtime.CompilerServices;
using Newtonsoft.Json;

namespace Everglow;

/// <summary>Compiles the game's methods while the player signs in, beside the game. In the world each first call would hold a frame.</summary>
public static class Warmup
{
    static readonly Thread Worker = new(Compile) { IsBackground = true, Priority = ThreadPriority.Lowest, Name = "Warmup" };

    /// <summary>The thread that does it; the first call starts it.</summary>
    public static Thread Begin()
    {
        if ((Worker.ThreadState & ThreadState.Unstarted) != 0) Worker.Start();
        return Worker;
    }

    static void Compile()
    {
        const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
        foreach (var assembly in (Assembly[])[typeof(Host).Assembly, typeof(Warmup).Assembly, typeof(JsonConvert).Assembly, typeof(nkast.Aether.Physics2D.Dynamics.World).Assembly])
            foreach (var type in assembly.GetTypes())
            {
                if (type.ContainsGenericParameters || type.Namespace is "Everglow.DevTools") continue;
                foreach (var method in type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own)))
                    if (!method.IsAbstract && !method.IsGenericMethodDefinition && method.GetMethodBody() != null)
                        try { RuntimeHelpers.PrepareMethod(method.MethodHandle); }
                        catch (Exception error) when (error is TypeLoadException or FileNotFoundException or InvalidProgramException or NotSupportedException) { }     // it is compiled when it is called, or never
            }
    }
}
