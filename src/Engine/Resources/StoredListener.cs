using System.Collections.Concurrent;
using System.Reflection;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>A listener that a template has set on a signal.</summary>
public sealed class StoredListener
{
    readonly BoundMethod method;
    readonly object?[]? arguments;
    readonly Action? plain;
    Delegate? taker;

    internal StoredListener(Component target, BoundMethod method, object?[]? arguments, bool isOn)
    {
        (Target, this.method, this.arguments, IsOn) = (target, method, arguments, isOn);
        if (method.IsPlain) plain = method.Info.CreateDelegate<Action>(target);
    }

    public Component Target { get; }
    /// <summary>The name of the method that is called.</summary>
    public string Method => method.Info.Name;
    public bool IsOn { get; set; }

    /// <summary>The same listener for a clone, with references translated to the clone's objects.</summary>
    internal StoredListener For(Func<object?, object?> translate) =>
        new((Component)translate(Target)!, method,
            arguments == null ? null : Array.ConvertAll(arguments, argument => translate(argument)), IsOn);

    internal void Call()
    {
        if (!FrameShare.HasTime(Target))
        {
            Host.Current.Post(Call);
            return;
        }
        if (!TryEnter()) return;
        try
        {
            if (plain != null) plain();
            else method.Invoke(Target, arguments ?? []);
        }
        catch (Exception error) { Report(error); }
        CallDepth.Leave();
    }

    /// <summary>Calls the method with its own argument, or else with the signal's value if it takes one.</summary>
    internal void Call<T>(T value)
    {
        if (arguments != null || method.Types.Length == 0) Call();
        else if (!FrameShare.HasTime(Target)) Postpone(value);
        else if (TryEnter())
        {
            try
            {
                if (method.Takes(typeof(T))) ((Action<T>)(taker ??= method.Info.CreateDelegate<Action<T>>(Target)))(value);
                else method.Invoke(Target, [Fit(value, method.Types[0])]);
            }
            catch (Exception error) { Report(error); }
            CallDepth.Leave();
        }
    }

    // Apart, because a call in time makes no garbage.
    void Postpone<T>(T value) => Host.Current.Post(() => Call(value));

    bool TryEnter()
    {
        if (!IsOn || Target.IsDead) return false;
        if (CallDepth.TryEnter(Target)) return true;
        // Two that call each other twice would go on for hours, and begin again in the next frame.
        if (Target.Object.IsOfArchive) IsOn = false;
        return false;
    }

    static object? Fit(object? value, Type type) =>
        value == null || type.IsInstanceOfType(value) ? value : Convert.ChangeType(value, type);

    void Report(Exception error) =>
        Host.Report(Target, $"stored listener {Method}", error is TargetInvocationException { InnerException: { } inner } ? inner : error);
}

/// <summary>A bindable method, ready to be called.</summary>
sealed class BoundMethod
{
    static readonly ConcurrentDictionary<(Type, string), BoundMethod?> Known = new();

    readonly MethodInvoker invoker;

    BoundMethod(MethodInfo info)
    {
        (Info, invoker) = (info, MethodInvoker.Create(info));
        Types = [.. info.GetParameters().Select(parameter => parameter.ParameterType)];
    }

    public MethodInfo Info { get; }
    public Type[] Types { get; }
    /// <summary>Whether it has no parameters and no return value.</summary>
    public bool IsPlain => Types.Length == 0 && Info.ReturnType == typeof(void);
    public bool Takes(Type value) => Types.Length == 1 && Types[0] == value && Info.ReturnType == typeof(void);

    /// <summary>The bindable method of that name, or null.</summary>
    public static BoundMethod? Find(Type type, string name) => Known.GetOrAdd((type, name), static key =>
        // By name, since reflection keeps an object for each method that it has found.
        Array.Find(key.Item1.GetMember(key.Item2, MemberTypes.Method, Reachable), IsBindable) is MethodInfo method ? new(method) : null);

    public static IEnumerable<string> Names(Type type) => type.GetMethods(Reachable).Where(IsBindable).Select(method => method.Name);

    const BindingFlags Reachable = BindingFlags.Instance | BindingFlags.Public;

    static bool IsBindable(MemberInfo method) => method.IsDefined(typeof(BindableAttribute), true);

    public void Invoke(object target, object?[] arguments) => invoker.Invoke(target, arguments.AsSpan());
}
