using System.Reflection;

namespace Everglow.PracticeServer;

delegate void Handler(GameWorld world, Hero hero, Request request);

[AttributeUsage(AttributeTargets.Method)]
abstract class HandlerAttribute(string[] names) : Attribute
{
    public string[] Names => names;
}

/// <summary>The method handles client requests of these names.</summary>
sealed class RequestAttribute(params string[] names) : HandlerAttribute(names);

/// <summary>The method handles typed commands of these names; the request contains the words after the name.</summary>
sealed class CommandAttribute(params string[] names) : HandlerAttribute(names);

/// <summary>The access level that players need for all requests and commands of the class, or for those of one method.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Method)]
sealed class NeedsAttribute(int access) : Attribute
{
    public int Access => access;
}

/// <summary>Finds the method that handles a request or a typed command.</summary>
static class Requests
{
    static readonly Dictionary<string, Handler> requests = Handlers<RequestAttribute>(), commands = Handlers<CommandAttribute>();

    static Dictionary<string, Handler> Handlers<T>() where T : HandlerAttribute => typeof(Requests).Assembly.GetTypes()
        .SelectMany(type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic))
        .Select(method => (Its: method.GetCustomAttribute<T>(), method)).Where(found => found.Its != null)
        .SelectMany(found => found.Its!.Names.Select(name => (name, Guard(found.method))))
        .ToDictionary();

    static Handler Guard(MethodInfo method)
    {
        var handler = method.CreateDelegate<Handler>();
        var needs = method.GetCustomAttribute<NeedsAttribute>() ?? method.DeclaringType!.GetCustomAttribute<NeedsAttribute>();
        return needs == null ? handler : (world, hero, request) =>
        {
            if (hero.Access >= needs.Access) handler(world, hero, request);
            else Refuse(hero);
        };
    }

    public static void Refuse(Hero hero) => Talking.Warn(hero, "You need more keys for that.");

    public static void Play(GameWorld world, Hero hero, Request request)
    {
        if (requests.TryGetValue(request.Cmd, out var handler)) handler(world, hero, request);
        else world.Log.Once($"The practice world has no answer to '{request.Cmd}'.");
    }

    /// <summary>The command's name, then its words.</summary>
    [Request("cmd")]
    static void Run(GameWorld world, Hero hero, Request request)
    {
        string name = request.Text(0).ToLowerInvariant();
        var known = world.Data.Chat.commands.FirstOrDefault(c => c.name == name || c.aliases.Contains(name));
        if (known?.access > hero.Access) { Refuse(hero); return; }
        name = known?.name ?? name;
        if (commands.TryGetValue(name, out var handler)) { handler(world, hero, new Request(name, request.Words[1..])); return; }
        world.Log.Once($"The practice world does not run the command '{name}'.");
        Talking.Notice(hero, $"/{name} does nothing here.");
    }

    // These only inform the server; the practice world does not need them.
    [Request("Login", "gimp")]
    static void Ignore(GameWorld world, Hero hero, Request request) { }
}
