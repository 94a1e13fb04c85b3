namespace Everglow.Engine.Input;

/// <summary>An input device with named controls.</summary>
public abstract class Device(string kind)
{
    readonly Dictionary<string, ButtonControl> controls = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Its name in paths: "Keyboard" in "&lt;Keyboard&gt;/e".</summary>
    public string Kind { get; } = kind;
    public string Name { get; internal set; } = kind;

    /// <summary>The control of that name; an unknown name returns one that is never pressed.</summary>
    public ButtonControl this[string name]
    {
        get
        {
            if (!controls.TryGetValue(name, out var control)) controls[name] = control = new(name);
            return control;
        }
    }

    internal virtual void BeginFrame()
    {
        foreach (var control in controls.Values) control.BeginFrame();
    }

    /// <summary>Releases all buttons.</summary>
    internal virtual void Release()
    {
        foreach (var control in controls.Values) control.Set(0);
    }
}
