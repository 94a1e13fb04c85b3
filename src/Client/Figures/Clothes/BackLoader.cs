using Everglow.Assets;
using Everglow.Entities;

namespace Everglow.Figures;

public sealed class BackLoader(HumanoidAvatar avatar) : charItemLoader(avatar)
{
    public override AssetBundleData? GetBundleData() => player.Back?.Bundle;

    public override void LoadItem()
    {
        if (player.Back != null)
        {
            base.LoadItem();
            return;
        }
        isDone = true;
        avt.onBundleLoaded(EquipSpots.Back);
    }

    public override void LoadCompleted() => Report(() => avt.backLoaded(null));

    public override void Error(string error)
    {
        Log.Error(error);
        SetChatAssetLoadMessage("<b><color=red> Error Loading Back Item:</b></color>"
            + $"<color=white><i> {playerName}: {player.Back?.Bundle?.Filename ?? "NULL"}</i></color>");
        avt.backLoaded(null);
    }
}
