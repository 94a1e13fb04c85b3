using System.Globalization;
using System.Reflection;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>A listener that a template has set on a signal.</summary>
public sealed class StoredListener
{
    readonly BoundMethod method;
    readonly object?[]? arguments;
    Delegate? direct;

    internal StoredListener(Component target, BoundMethod method, object?[]? arguments, bool isOn) =>
        (Target, this.method, this.arguments, IsOn) = (target, method, arguments, isOn);

    public Component Target { get; }
    /// <summary>The name of the method that is called.</summary>
    public string Method => method.Info.Name;
    public bool IsOn { get; set; }

    internal StoredListener For(Component target) => new(target, method, arguments, IsOn);

    internal void Call()
    {
        if (!IsOn || Target.IsDead) return;
        try { method.Invoke(Target, arguments); }
        catch (Exception error) { Report(error); }
    }

    internal void Call<T>(T value)
    {
        if (!IsOn || Target.IsDead) return;
        try
        {
            if (arguments != null || method.Types.Length == 0) method.Invoke(Target, arguments);
            else if (method.Types.Length == 1 && method.Types[0] == typeof(T))
                ((Action<T>)(direct ??= method.Info.CreateDelegate<Action<T>>(Target)))(value);
            else method.Invoke(Target, [Fit(value, method.Types[0])]);
        }
        catch (Exception error) { Report(error); }
    }

    static object? Fit(object? value, Type type) =>
        value == null || type.IsInstanceOfType(value) ? value : Convert.ChangeType(value, type, CultureInfo.InvariantCulture);

    void Report(Exception error) =>
        Host.Report(Target, $"stored listener {Method}", error is TargetInvocationException { InnerException: { } inner } ? inner : error);
}

/// <summary>A bindable method, ready to be called.</summary>
sealed class BoundMethod(MethodInfo info)
{
    readonly MethodInvoker invoker = MethodInvoker.Create(info);

    public MethodInfo Info { get; } = info;
    public Type[] Types { get; } = [.. info.GetParameters().Select(parameter => parameter.ParameterType)];

    /// <summary>The bindable method of that name, or null.</summary>
    public static BoundMethod? Find(Type type, string name)
    {
        foreach (var method in type.GetMethods(BindingFlags.Instance | BindingFlags.Public))
            if (method.Name == name && method.IsDefined(typeof(BindableAttribute), true)) return new(method);
        return null;
    }

    public static IEnumerable<string> Names(Type type) =>
        type.GetMethods(BindingFlags.Instance | BindingFlags.Public).Where(method => method.IsDefined(typeof(BindableAttribute), true)).Select(method => method.Name);

    public void Invoke(object target, object?[]? arguments) => invoker.Invoke(target, (arguments ?? []).AsSpan());
}
