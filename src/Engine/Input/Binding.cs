using Everglow.Engine.Scene;

namespace Everglow.Engine.Input;

/// <summary>Connects an action to a control, or to a group of four that makes a direction.</summary>
public sealed class Binding
{
    string? replacement;

    internal Binding(string path, bool isComposite = false, bool isPart = false)
    {
        (Path, IsComposite, IsPart) = (path, isComposite, isPart);
        Parse();
    }

    /// <summary>Raised when a binding gets another control, or when the keyboard layout changes.</summary>
    public static Signal Rebound { get; } = new();

    public string Path { get; }
    /// <summary>The control that the player chose, or null.</summary>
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
    /// <summary>The control in use: the player's choice or the default.</summary>
    public string Effective => replacement ?? Path;
    /// <summary>Whether the next four bindings are its parts: up, down, left and right.</summary>
    public bool IsComposite { get; }
    public bool IsPart { get; }

    internal string DeviceName { get; private set; } = "";
    internal string ControlName { get; private set; } = "";

    void Parse() => (DeviceName, ControlName) = Controls.Split(Effective);
}
