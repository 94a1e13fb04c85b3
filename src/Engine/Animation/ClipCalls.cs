using System.Reflection;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>Makes the calls that clips name, on bindable methods only.</summary>
static class ClipCalls
{
    sealed record Bound(MethodInvoker Method, object?[] Arguments);

    static readonly Dictionary<(Type, ClipCall), Bound?> Known = [];

    public static void Make(SceneObject on, in ClipCall call)
    {
        int dot = call.Method.IndexOf('.');
        if (dot < 0 || Looks.Named(on, call.Method.AsSpan(0, dot)) is not { } component) return;
        if (!Known.TryGetValue((component.GetType(), call), out var bound))
            Known[(component.GetType(), call)] = bound = Bind(component.GetType(), call, dot);
        try { bound?.Method.Invoke(component, bound.Arguments.AsSpan()); }
        catch (Exception error) { Host.Report(component, call.Method, error); }
    }

    static Bound? Bind(Type type, in ClipCall call, int dot)
    {
        string name = call.Method[(dot + 1)..];
        string[] texts = call.Argument?.Split(';') ?? [];
        foreach (var method in type.GetMethods())
        {
            if (method.Name != name || method.GetCustomAttribute<BindableAttribute>() == null) continue;
            var parameters = method.GetParameters();
            if (parameters.Length == 1 && texts.Length > 1) texts = [call.Argument!];
            if (parameters.Length != texts.Length) continue;
            try
            {
                return new(MethodInvoker.Create(method),
                    [.. parameters.Select((parameter, i) => Value(texts[i], parameter.ParameterType))]);
            }
            catch (Exception error) when (error is FormatException or OverflowException or InvalidCastException or ArgumentException)
            {
                Log.Warning($"'{call.Argument}' does not fit {call.Method}: {error.Message}");
                return null;
            }
        }
        Log.Warning($"{type.Name} has no bindable method '{name}' with {texts.Length} arguments");
        return null;
    }

    static object Value(string text, Type type) =>
        type.IsEnum ? Enum.Parse(type, text, true) : Convert.ChangeType(text.Trim(), type);
}
