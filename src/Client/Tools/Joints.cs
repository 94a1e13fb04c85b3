using System.Runtime.CompilerServices;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Staff;
using Everglow.World;

namespace Everglow.Tools;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    /// <summary>Where the buttons of an entity are that has no place for them.</summary>
    const float ButtonHeight = 9;

    [ModuleInitializer]
    internal static void Join()
    {
        Avatar.OffersButtons.Add(static offered =>
        {
            if (offered.It is not Monster { inGame: true } monster) return;
            AddApopButton.AddTo(monster, offered.Place);
            EditPositionButton.CreateForPad(monster, offered.Place.ButtonParent.OrNull()?.Transform.Position.Y ?? ButtonHeight);
        });
        Area.OnChangeAreaStart.Add(static () => PadMoves.Forget("you have left its map"));
        Area.OnChangeAreaStart.Add(MonsterPositionEditor.Lose);
        MapCell.OnChangeCellStart.Add(PadMoves.GoOn);
        HUDCanvas.Context_EditNPC = static monster => NPCEdit.Ask(monster.monMapID);
        ResponseMapPadData.Edit = NPCEdit.Open;
    }
}
