/*
 * Hands the rerolled gem to the open preview as a candidate; without a gem or a preview nothing
 * happens.
 */
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseRerollPattern : Response
{
    public int CharItemID;
    public long CharPatternID;
    public Pattern? pattern;

    public ResponseRerollPattern() => Cmd = "rerollPattern";

    public override void Execute()
    {
        if (pattern != null) PatternPreview.Instance?.ShowRerollCandidate(CharItemID, CharPatternID, pattern);
    }
}
