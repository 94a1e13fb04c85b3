using System.Reflection;

namespace Everglow.Social;

// Finds the chat commands that the client runs itself; each is a method in the class that it belongs to.
public sealed partial class UIChatActions
{
    /// <summary>By the command's name. Finding them takes a while, which the sign-in need not wait for.</summary>
    internal static Dictionary<string, (ChatCommandAttribute Rule, Action<string[]> Act)> Handlers => field ??= FindHandlers();

    static Dictionary<string, (ChatCommandAttribute Rule, Action<string[]> Act)> FindHandlers()
    {
        var found = new Dictionary<string, (ChatCommandAttribute Rule, Action<string[]> Act)>();
        foreach (var method in Marked.With<ChatCommandAttribute>().Cast<MethodInfo>())
        {
            var rule = method.GetCustomAttribute<ChatCommandAttribute>()!;
            if (found.TryAdd(rule.Name, (rule, Bind(method)))) continue;
            Log.Error($"there are two chat commands '{rule.Name}', and only one counts");
        }
        return found;
    }

    static Action<string[]> Bind(MethodInfo method)
    {
        switch (method.GetParameters())
        {
            case []:
                var act = method.CreateDelegate<Action>();
                return _ => act();
            case [{ ParameterType: var type }] when type == typeof(string):
                var actOn = method.CreateDelegate<Action<string>>();
                return words =>
                {
                    if (words is [_, not "", ..]) actOn(words[1]);
                };
            default: return method.CreateDelegate<Action<string[]>>();
        }
    }
}
