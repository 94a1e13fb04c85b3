namespace Everglow.Ui;

/// <summary>What the window list needs of a window.</summary>
public interface VynWindow
{
    string getName();
    void setParent(Transform parent);
    void setIndex(int index);
    void Show();
    void Hide();
}
