/*
 * Passes newly sent completion bits and reset times to the player's progress.
 */
namespace Everglow.Story;

public sealed class ResponseResetQuestBits : Response
{
    public List<byte>? qComplete;
    public List<byte>? qCompleteDaily;
    public DateTime nextDailyReset;
    public List<byte>? qCompleteWeekly;
    public DateTime nextWeeklyReset;
    public List<byte>? qCompleteMonthly;
    public DateTime nextMonthlyReset;

    public ResponseResetQuestBits() => Cmd = "updateQuestBits";

    public override void Execute()
    {
        // Must come before the refresh, so that whoever reacts to it reads the new bits.
        PlayerQuestData.Mine.UpdateQuestBits(this);
        PlayerQuestData.Refresh();
    }
}
