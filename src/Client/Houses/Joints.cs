using System.Runtime.CompilerServices;
using Everglow.World;

namespace Everglow.Houses;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        Journey.Leaving = HouseUICanvasController.BeforeLeaving;
        Area.Opening.Add(static area => HouseItemManager.Furnish(area));
        Area.OnChangeAreaEnd.Add(static () => HouseUICanvasController.CreateForHouse());
    }
}
