using Everglow.Engine.Scene;

namespace Everglow.Engine.Input;

/// <summary>One way to do an action: a control, or a group of four that makes a direction.</summary>
public sealed class Binding
{
    string? replacement;

    internal Binding(string path, bool isComposite = false, bool isPart = false)
    {
        (Path, IsComposite, IsPart) = (path, isComposite, isPart);
        Parse();
    }

    /// <summary>Raised when any binding has got another control, or the keys other signs.</summary>
    public static Signal Rebound { get; } = new();

    public string Path { get; }
    /// <summary>The player's own choice, or null.</summary>
    public string? Override
    {
        get => replacement;
        set
        {
            if (value == replacement) return;
            replacement = value;
            Parse();
            Rebound.Raise();
        }
    }
    /// <summary>The path that counts.</summary>
    public string Effective => replacement ?? Path;
    /// <summary>Whether the next four bindings are its parts: up, down, left and right.</summary>
    public bool IsComposite { get; }
    public bool IsPart { get; }

    internal string DeviceName { get; private set; } = "";
    internal string ControlName { get; private set; } = "";

    void Parse() => (DeviceName, ControlName) = Controls.Split(Effective);
}
