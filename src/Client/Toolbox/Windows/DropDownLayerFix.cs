/*
 * Gives the canvas of its object, if there is one, its own fixed sorting order at creation.
 */
using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>Draws its canvas above the windows.</summary>
[ForArchives]
public sealed class DropDownLayerFix : Component
{
    const int SortingOrder = 32222;

    protected override void OnCreated()
    {
        if (Object.Get<Canvas>() is { } canvas) (canvas.OwnOrder, canvas.Order) = (true, SortingOrder);
    }
}
