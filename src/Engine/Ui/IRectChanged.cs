namespace Everglow.Engine.Ui;

/// <summary>Hears when the size of its own rectangle has changed.</summary>
public interface IRectChanged
{
    void OnRectChanged();
}
