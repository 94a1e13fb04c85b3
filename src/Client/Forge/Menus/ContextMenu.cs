using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Forge;

/// <summary>A menu at the pointer, whose entries may open further ones. A press elsewhere and Escape close it.</summary>
public sealed class ContextMenu : Component
{
    const float Margin = 8;

    [Required] public Template contextContainerTemplate = null!, contextItemTemplate = null!;

    /// <summary>The open panels, each opened by an entry of the one before it.</summary>
    readonly List<UiRect> panels = [];

    public bool IsOpen => panels.Count > 0;

    public void Show(ContextItemData root)
    {
        Hide();
        Open(root, Transform, 0);
        var panel = panels[0];
        float zoom = SfScaledRoot.ReadableZoom(Object);
        panel.Scale = new(zoom);
        Layout.Now(panel);
        ((UiRect)Transform).ScreenToLocal(InputManager.MousePosition, out var at);
        var (room, size, margin) = (((UiRect)Transform).Area, panel.Size * zoom, new Vector2(Margin));
        panel.Position = new(Vector2.Clamp(at, room.Min + margin + size with { X = 0 }, room.Max - margin - size with { Y = 0 }), 0);
    }

    public void Hide() => CloseFrom(0);

    void CloseFrom(int depth)
    {
        while (panels.Count > depth)
        {
            panels[^1].Object.Destroy();
            panels.RemoveAt(panels.Count - 1);
        }
    }

    void Open(ContextItemData entry, Transform place, int depth)
    {
        CloseFrom(depth);
        var panel = contextContainerTemplate.Instantiate(place).Get<ContextContainer>()!;
        panels.Add((UiRect)panel.Transform);
        foreach (var child in entry.children)
        {
            var item = contextItemTemplate.Instantiate(panel.content).Get<ContextItem>()!;
            item.nameText.Text = child.name;
            item.subContextIcon.IsActive = child.children.Count > 0;
            item.button.Clicked.Add(() => Choose(child, item, depth));
        }
    }

    void Choose(ContextItemData entry, ContextItem item, int depth)
    {
        if (entry.children.Count > 0)
        {
            Open(entry, item.subContextTransform, depth + 1);
            return;
        }
        Hide();
        entry.callback?.Invoke();
    }

    protected override void OnUpdate()
    {
        if (!IsOpen) return;
        bool isDone = (InputManager.MouseLeftPressedThisFrame || InputManager.MouseRightPressedThisFrame)
            && !panels.Exists(static panel => panel.Contains(InputManager.MousePosition));
        if (isDone || InputManager.KeyPressedThisFrame(Key.Escape)) Hide();
    }

    protected override void OnDisabled() => Hide();
}
