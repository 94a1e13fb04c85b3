using Everglow.Engine.Platform;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Lays the page of the graph out 1080 units high on every screen, and its sidebar at a readable size.</summary>
[LooksOnly]
public sealed class SfScaledRoot : Component, IRectChanged
{
    const float RefHeight = 1080, SidebarWidth = 360, SidebarTargetPx = 1.4f, SidebarMinZoom = 1.15f, SidebarMaxZoom = 1.6f, BaseDpi = 96;
    /// <summary>Pixels that a unit of the graph needs at least, so that its letters can be read.</summary>
    const float Readable = 0.85f;

    [Required] public UiRect scaled = null!, sidebar = null!, content = null!;

    /// <summary>Where the sidebar ends, in units of the page.</summary>
    public float SidebarRight => SidebarZoom * SidebarWidth;
    public float SidebarZoom { get; private set; } = 1;

    float readableZoom = 1;

    /// <summary>How large a graph and its menus begin: 1, and more on small screens.</summary>
    public static float ReadableZoom(SceneObject place) => place.GetAbove<SfScaledRoot>()?.readableZoom ?? 1;

    protected override void OnEnabled()
    {
        Hear(Screen.Resized, Apply);
        Apply();
    }

    void IRectChanged.OnRectChanged() => Apply();

    void Apply()
    {
        var size = ((UiRect)Transform).Size;
        if (!IsRunning || size.X <= 0 || size.Y <= 0) return;
        float scale = size.Y / RefHeight;
        (scaled.AnchorMin, scaled.AnchorMax, scaled.Place) = (new(0.5f), new(0.5f), default);
        (scaled.Scale, scaled.SizeDelta) = (new(scale), size / scale);

        float seen = ((UiRect)Transform).RootCanvas is { } canvas ? canvas.Scale * scale : 1;
        readableZoom = MathF.Max(1, MathF.Round(Readable / seen, 1));
        ApplySidebar(seen);
    }

    /// <param name="seen">Pixels for each unit of the page.</param>
    void ApplySidebar(float seen)
    {
        SidebarZoom = Math.Clamp(SidebarTargetPx / (seen * BaseDpi / MathF.Max(Screen.Dpi, BaseDpi)), SidebarMinZoom, SidebarMaxZoom);
        (sidebar.AnchorMin, sidebar.AnchorMax, sidebar.Pivot, sidebar.Place) = (new(0, 1), new(0, 1), new(0, 1), default);
        sidebar.Scale = new(SidebarZoom, SidebarZoom, 1);
        sidebar.SizeDelta = new(SidebarWidth, ((UiRect)sidebar.Parent!).Size.Y / SidebarZoom);
        content.OffsetMin = content.OffsetMin with { X = SidebarRight };
    }
}
