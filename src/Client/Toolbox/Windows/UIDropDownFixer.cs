using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>Draws an open dropdown list above everything else.</summary>
[ForArchives]
public sealed class UIDropDownFixer : Component
{
    const int Top = 32767;

    protected override void OnUpdate()
    {
        if (Object.GetBelow<Canvas>() is { } canvas) canvas.Order = Top;
    }
}
