using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>Lets a list overshoot while it is scrolled in its middle, but not at its ends.</summary>
[LooksOnly, ForArchives]
public sealed class UI_ScrollRectUnstutter : Component
{
    public ScrollView? _scrollRect;

    protected override void OnUpdate()
    {
        if (_scrollRect.IsAlive())
            _scrollRect.Movement = _scrollRect.Position.Y is <= 0.01f or >= 0.99f ? ScrollMovement.Clamped : ScrollMovement.Elastic;
    }
}
