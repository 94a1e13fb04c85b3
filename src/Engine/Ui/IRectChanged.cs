namespace Everglow.Engine.Ui;

/// <summary>Is told when the size of its rectangle has changed.</summary>
public interface IRectChanged
{
    void OnRectChanged();
}
