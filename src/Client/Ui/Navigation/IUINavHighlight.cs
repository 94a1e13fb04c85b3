namespace Everglow.Ui;

/// <summary>Wants to know when the controller's highlight stands on something inside it.</summary>
public interface IUINavHighlight
{
    void SetNavHighlighted(bool on);
}
