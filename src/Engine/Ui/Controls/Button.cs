using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;

namespace Everglow.Engine.Ui;

/// <summary>A control that can be clicked.</summary>
[ForArchives]
public class Button : Control, IPointerClick, ISubmit
{
    string? text;

    public Signal Clicked { get; } = new();
    public TextLabel? Caption { get; set; }

    /// <summary>The text of its label; null does not change it.</summary>
    public string? Text
    {
        get => Caption.OrNull()?.Text ?? text;
        set
        {
            text = value;
            if (value != null && Caption.IsAlive()) Caption.Text = value;
        }
    }

    protected internal override void OnFieldsRead()
    {
        if (text != null) Text = text;
    }

    /// <summary>Clicks the button from code, if it is usable.</summary>
    [Bindable]
    public void Click()
    {
        if (IsUsable) Clicked.Raise();
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (e.Button == PointerButton.Left) Click();
    }

    public virtual void OnSubmit(PointerEvent e) => Click();
}
