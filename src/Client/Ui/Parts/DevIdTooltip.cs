using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>A row that can tell staff the server's numbers of what it shows.</summary>
public interface IDevHoverInfo
{
    string DevHoverInfo();
}

/// <summary>Shows those numbers while the pointer is on the row and marks for staff are on.</summary>
public sealed class DevHover : Component, IPointerEnter, IPointerExit
{
    bool isOver;

    public void OnPointerEnter(PointerEvent e)
    {
        isOver = true;
        DevIdTooltip.Show(Object.Get<IDevHoverInfo>()?.DevHoverInfo());
    }

    public void OnPointerExit(PointerEvent e) => OnDisabled();

    protected override void OnDisabled()
    {
        if (isOver) DevIdTooltip.Hide();
        isOver = false;
    }
}

/// <summary>A small text that follows the pointer.</summary>
public sealed class DevIdTooltip : Component
{
    const float Gap = 18;

    [Required] public TextLabel text = null!;

    static DevIdTooltip? instance;

    public static void Show(string? info)
    {
        if (!DevMode.IsOn || string.IsNullOrEmpty(info) || Landmarks.WindowList is not { } windows) return;
        instance = instance.OrNull() ?? Templates.Make("UI/Parts/DevIdTooltip", windows.Transform)?.Get<DevIdTooltip>();
        if (instance == null) return;
        instance.Object.IsActive = true;
        instance.text.Text = info;
        Layout.Now((UiRect)instance.Transform);
        instance.Place();
    }

    public static void Hide()
    {
        if (instance.IsAlive()) instance.Object.IsActive = false;
    }

    protected override void OnEnabled() => Hear(DevMode.Changed, Hide);
    protected override void OnLateUpdate() => Place();

    /// <summary>To the lower right of the pointer, or on the other side where it would leave the screen.</summary>
    void Place()
    {
        if (Transform is not UiRect { Parent: UiRect screen } box || !screen.ScreenToLocal(InputManager.MousePosition, out var at)) return;
        var (room, size) = (screen.Area, box.Size);
        float x = at.X + Gap + size.X > room.Max.X ? at.X - Gap - size.X : at.X + Gap,
            y = at.Y - Gap - size.Y < room.Min.Y ? at.Y + Gap + size.Y : at.Y - Gap;
        box.Position = new(x, y, 0);
    }
}
