using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Forge;

/// <summary>A menu at the pointer, whose entries may open further ones. A press elsewhere and Cancel close it.</summary>
public sealed class ContextMenu : Component
{
    const float Margin = 8;

    [Required] public Template contextContainerTemplate = null!, contextItemTemplate = null!;

    /// <summary>The open panels, each opened by an entry of the one before it.</summary>
    readonly List<UiRect> panels = [];

    public bool IsOpen => panels.Count > 0;

    /// <param name="root">Its children are the entries.</param>
    /// <param name="position">A point of the screen.</param>
    public void Show(ContextItemData root, Vector2 position)
    {
        Hide();
        Object.IsActive = true;
        CreateSubContext(root, Transform, 0);
        panels[0].Scale = new(SfScaledRoot.ReadableZoom(Object));
        ((UiRect)Transform).ScreenToLocal(position, out var at);
        panels[0].PlaceAt(at, Margin);
    }

    public void Hide() => Object.IsActive = false;

    protected override void OnEnabled()
    {
        Hear(UiPointer.Pressed, OnPressed);
        this.OnCancel(Hide);
    }

    protected override void OnDisabled() => CloseFrom(0);

    void OnPressed(PointerEvent e)
    {
        if (!panels.Exists(panel => panel.Contains(e.Position))) Hide();
    }

    void CloseFrom(int depth)
    {
        while (panels.Count > depth)
        {
            panels[^1].Object.Destroy();
            panels.RemoveAt(panels.Count - 1);
        }
    }

    /// <summary>Opens the panel of an entry, and closes that of another one.</summary>
    void CreateSubContext(ContextItemData entry, Transform holder, int depth)
    {
        CloseFrom(depth);
        var panel = contextContainerTemplate.Instantiate(holder).Get<ContextContainer>()!;
        panels.Add((UiRect)panel.Transform);
        Button?[] buttons = [.. entry.children.Select(child => InitContextItem(panel, child, depth))];
        if (GameInput.LeadsWindows) Object.Get<UIGamepadNav>()?.SetButtons(buttons, true);
    }

    Button InitContextItem(ContextContainer panel, ContextItemData entry, int depth)
    {
        var row = contextItemTemplate.Instantiate(panel.content).Get<ContextItem>()!;
        row.nameText.Text = entry.name;
        row.subContextIcon.IsActive = !entry.IsTerminal;
        row.button.Clicked.Add(() =>
        {
            if (!entry.IsTerminal)
            {
                CreateSubContext(entry, row.subContextTransform, depth + 1);
                return;
            }
            Hide();
            entry.callback?.Invoke();
        });
        return row.button;
    }
}
