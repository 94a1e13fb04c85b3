/*
 * Two chat commands open the mirror without shop hair, each for its own level of access.
 */
namespace Everglow.Looks;

static class LookCommands
{
    [ChatCommand("charedit", Access = Access.Vip)]
    static void HandleCharEdit() => CharacterCustomizationController.OpenAsOverlay([]);

    [ChatCommand("barber", Access = Access.Tester, Refusal = "")]
    static void HandleBarber() => CharacterCustomizationController.OpenAsOverlay([]);
}
