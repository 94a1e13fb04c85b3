using System.Collections.Concurrent;

namespace Everglow.Engine.Resources;

/// <summary>A method that templates may name as a listener of a signal, and clips may call.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BindableAttribute : Attribute;

/// <summary>
/// Says of a component or a data class that downloaded archives may use it. They are not trusted, and whatever does not say it
/// is left out of their templates.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class ForArchivesAttribute : Attribute
{
    static readonly ConcurrentDictionary<Type, bool> Known = new();

    /// <summary>Whether a class says it of itself; what it derives from does not count.</summary>
    internal static bool IsOn(Type type) =>
        Known.GetOrAdd(type, static type => type.IsDefined(typeof(ForArchivesAttribute), false));
}

/// <summary>Says of a component for archives that the game cannot go on without it, however much time it takes.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class IndispensableAttribute : Attribute;

/// <summary>Information for authors of templates, which the content check uses.</summary>
public abstract class ContentAttribute : Attribute;

/// <summary>A field that a template must set.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class RequiredAttribute : ContentAttribute;

/// <summary>A public member that only code sets: templates cannot set it, and clones do not copy it.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class CodeOnlyAttribute : ContentAttribute;

/// <summary>A child object that the class looks up by this path.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class NeedsChildAttribute(string path) : ContentAttribute
{
    public string Path { get; } = path;
}

/// <summary>An old name of this field or class that existing files still use.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class, AllowMultiple = true)]
public sealed class FormerNameAttribute(string name) : ContentAttribute
{
    public string Name { get; } = name;
}

/// <summary>The marks in clips that the game reads; the content check reports any other name.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
public sealed class ClipMarksAttribute(params string[] names) : Attribute
{
    public string[] Names { get; } = names;
}
