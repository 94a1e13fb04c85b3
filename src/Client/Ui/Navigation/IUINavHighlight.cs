namespace Everglow.Ui;

/// <summary>Is told when the controller's highlight is on something inside it.</summary>
public interface IUINavHighlight
{
    void SetNavHighlighted(bool on);
}
