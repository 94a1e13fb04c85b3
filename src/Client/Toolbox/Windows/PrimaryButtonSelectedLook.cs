/*
 * SetSelected stores the state and switches fill and glow; while selected, OnLateUpdate sets glow
 * and frame colour again in each frame, over what was set earlier in it.
 */
using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>Keeps a selected tab highlighted, whatever else changes its colours.</summary>
[ForArchives]
public sealed class PrimaryButtonSelectedLook : Component
{
    public SceneObject? selectedFill, glow;
    public Graphic? frame;
    public Color selectedFrameColor = Color.White;

    [CodeOnly] public bool IsSelected { get; private set; }

    public void SetSelected(bool selected)
    {
        IsSelected = selected;
        if (selectedFill.IsAlive()) selectedFill.IsActive = selected;
        // Deselecting hides the glow but leaves the frame's colour as it stands.
        if (selected) Apply();
        else if (glow.IsAlive()) glow.IsActive = false;
    }

    void Apply()
    {
        if (glow.IsAlive()) glow.IsActive = true;
        if (frame.IsAlive()) frame.Color = selectedFrameColor;
    }

    protected override void OnLateUpdate()
    {
        if (IsSelected) Apply();
    }
}
