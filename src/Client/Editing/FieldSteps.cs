using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Editing;

/// <summary>Lets Tab go on to the next text field of an editor, and Shift and Tab back.</summary>
[RunOrder(60)]                                     // values that are typed where they stand lead on by themselves
public sealed class FieldSteps : Component
{
    readonly List<TextInput> fields = [];

    protected override void OnUpdate()
    {
        if (TextInput.Active is not { IsEditing: true } from || from.Object.GetAbove<FieldSteps>() != this
            || !InputManager.KeyPressedThisFrame(Key.Tab)) return;
        fields.Clear();
        Object.GetAllBelow(fields);
        fields.RemoveAll(field => field != from && (!field.IsUsable || field.ReadOnly));
        var next = fields[(fields.IndexOf(from) + (InputManager.ShiftHeld ? -1 : 1) + fields.Count) % fields.Count];
        next.Activate();
        next.Object.GetAbove<ScrollView>()?.Reveal((UiRect)next.Transform);
    }
}
