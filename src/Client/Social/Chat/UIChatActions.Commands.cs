using System.Reflection;

namespace Everglow.Social;

// Finds the chat commands that the client runs itself; each is a method in the class that it belongs to.
public sealed partial class UIChatActions
{
    /// <summary>By the command's name. Finding them takes a while, which the sign-in need not wait for.</summary>
    internal static Dictionary<string, (ChatCommandAttribute Rule, Action<string[]> Act)> Handlers => field ??=
        Marked.With<ChatCommandAttribute>().Cast<MethodInfo>()
        .Select(static method => (Rule: method.GetCustomAttribute<ChatCommandAttribute>()!, Act: Bind(method)))
        .ToDictionary(static command => command.Rule.Name);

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
