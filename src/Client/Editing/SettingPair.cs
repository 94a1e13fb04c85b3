using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Editing;

/// <summary>A setting shown by one of two buttons, "On" while it holds and "Off" while it does not. A press changes it.</summary>
public sealed class SettingPair : Component
{
    /// <summary>Where it is stored; nowhere when empty.</summary>
    public string key = "";
    /// <summary>The stored number that means "on". Without a stored one it is 0.</summary>
    public int onWhen = 1;

    bool isOn;

    /// <summary>Raised when it was pressed.</summary>
    public Signal<bool> Changed { get; } = new();

    public bool Value
    {
        get => key == "" ? isOn : (Store.GetInt(key) ?? 0) == onWhen;
        set
        {
            isOn = value;
            if (key != "") Store.SetInt(key, value ? onWhen : 1 - onWhen);
            Show();
        }
    }

    protected override void OnCreated()
    {
        foreach (string part in (string[])["On", "Off"]) Part(part).Get<Button>()!.Clicked.Add(Press);
        Show();
    }

    SceneObject Part(string name) => Object.Find(name)!;

    void Show() => (Part("On").IsActive, Part("Off").IsActive) = (Value, !Value);

    void Press()
    {
        Value = !Value;
        Changed.Raise(Value);
    }
}
