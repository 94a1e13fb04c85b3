using System.Runtime.CompilerServices;
using Everglow.Items;

namespace Everglow.Looks;

/// <summary>Hears lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join() => ResponseLoadHairShop.Received.Add(static hairs => CharacterCustomizationController.OpenAsOverlay(hairs));
}
