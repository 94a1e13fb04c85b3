namespace Everglow.Engine.Resources;

/// <summary>A method that templates may name as a stored listener and clips may call.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BindableAttribute : Attribute;

/// <summary>What a class says about itself to those who write its templates.</summary>
public abstract class ContentAttribute : Attribute;

/// <summary>A field that a template must set.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class RequiredAttribute : ContentAttribute;

/// <summary>A public member that only code uses: templates cannot set it and copies do not carry it.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class CodeOnlyAttribute : ContentAttribute;

/// <summary>A child object that the class looks up by its path.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class NeedsChildAttribute(string path) : ContentAttribute
{
    public string Path { get; } = path;
}

/// <summary>A name that older files use for this field or class.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class, AllowMultiple = true)]
public sealed class FormerNameAttribute(string name) : ContentAttribute
{
    public string Name { get; } = name;
}

/// <summary>The marks in clips that a game reads; any other name is a mistake.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
public sealed class ClipMarksAttribute(params string[] names) : Attribute
{
    public string[] Names { get; } = names;
}
