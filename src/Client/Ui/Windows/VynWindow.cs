namespace Everglow.Ui;

/// <summary>What the list of windows needs of a window.</summary>
public interface VynWindow
{
    string getName();
    void setParent(Transform parent);
    void setIndex(int index);
    void Show();
    void Hide();
}
