using System.Runtime.CompilerServices;
using Everglow.Hud;
using Everglow.Staff;

namespace Everglow.Tools;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        HUDCanvas.Context_EditNPC = static monster => NPCEdit.Ask(monster.monMapID);
        ResponseMapPadData.Edit = NPCEdit.Open;
    }
}
