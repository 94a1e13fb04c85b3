using Everglow.Entities;
using Everglow.Skills;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseClassSkills : Response
{
    public int ItemID;
    public Dictionary<int, ResponseActions.SkillData>? skillList;
    public List<ClassPassive>? passives;

    public ResponseClassSkills() => Cmd = "classSkills";

    public override void Execute()
    {
        Entity.myPlayerData.playerInventory.StoreClassSkills(ItemID, skillList);
        Entity.myPlayerData.playerInventory.StoreClassPassives(ItemID, passives);
        GameWindows.Find<UIClassPreview>()?.OnSkillsReceived(ItemID);
    }
}
