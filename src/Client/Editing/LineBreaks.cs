using Everglow.Engine.Input;
using Everglow.Engine.Ui;

namespace Everglow.Editing;

/// <summary>Lets Shift and Enter begin a new line in a field in which Enter ends the typing.</summary>
public sealed class LineBreaks : Component
{
    protected override void OnUpdate()
    {
        var keys = Devices.Keyboard;
        if (!keys.Modifiers.HasFlag(Modifiers.Shift) || !keys[Key.Enter].WentDown && !keys[Key.NumpadEnter].WentDown) return;
        if (Object.Get<TextInput>() is { IsEditing: true } field) field.Insert("\n");
    }
}
