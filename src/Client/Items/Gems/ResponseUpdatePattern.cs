using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

public sealed class ResponseUpdatePattern : Response
{
    public bool Success;
    public string? errorMessage;
    public int ItemID;
    public Pattern? pattern;
    public TotalStats? stats;
    public bool silent;

    public ResponseUpdatePattern() => Cmd = "UpdatePattern";

    /// <summary>
    /// Shows the item with its new gem, unless the player looks at something else by now or the server wants this to go unnoticed.
    /// </summary>
    public override void Execute()
    {
        if (!Success)
        {
            if (!string.IsNullOrEmpty(errorMessage)) UINotify.ShowError(errorMessage, 1);
            return;
        }
        if (Entity.myPlayerData.playerInventory.UpdatePattern(ItemID, pattern) is { } item && !silent && !IsBusy) ItemPreviewNew.Open(item);
        if (stats != null) Entity.mainPlayer?.ApplyStats(stats);
    }

    static bool IsBusy =>
        PatternPreview.Instance != null || UIInventory.GemPageOpen || GameWindows.IsAnyAlone || Player.IsOutOfPlay;
}
