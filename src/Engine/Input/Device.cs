namespace Everglow.Engine.Input;

/// <summary>Something with controls, each of which has a name.</summary>
public abstract class Device(string kind)
{
    readonly Dictionary<string, ButtonControl> controls = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>What paths call it: "Keyboard" in "&lt;Keyboard&gt;/e".</summary>
    public string Kind { get; } = kind;
    public string Name { get; internal set; } = kind;
    public IReadOnlyDictionary<string, ButtonControl> Controls => controls;

    /// <summary>The control of that name; a name that is new makes one that nobody presses.</summary>
    public ButtonControl this[string name]
    {
        get
        {
            if (!controls.TryGetValue(name, out var control)) controls[name] = control = new(this, name);
            return control;
        }
    }

    internal virtual void BeginFrame()
    {
        foreach (var control in controls.Values) control.BeginFrame();
    }

    /// <summary>Lets go of everything.</summary>
    internal virtual void Release()
    {
        foreach (var control in controls.Values) control.Set(0);
    }
}
