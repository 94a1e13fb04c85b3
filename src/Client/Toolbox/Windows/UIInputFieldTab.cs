using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Toolbox;

/// <summary>Moves with Tab from field to field of a form, and back with Shift and Tab.</summary>
public sealed class UIInputFieldTab : Component
{
    public TextInput[] inputFields = [];
    public int inputIndex;

    protected override void OnUpdate()
    {
        if (inputFields.Length == 0 || !InputManager.KeyPressedThisFrame(Key.Tab)) return;
        inputIndex += InputManager.ShiftHeld ? -1 : 1;
        if (inputIndex < 0) inputIndex = inputFields.Length - 1;
        else if (inputIndex >= inputFields.Length) inputIndex = 0;
        inputFields[inputIndex].Activate();
    }
}
