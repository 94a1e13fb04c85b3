/*
 * Takes the gem with the given CharPatternID out of the player's inventory, without a message.
 */
using Everglow.Entities;

namespace Everglow.Items;

public sealed class ResponseRemovePattern : Response
{
    public int CharPatternID;

    public ResponseRemovePattern() => Cmd = "removePattern";

    public override void Execute() => Entity.myPlayerData.playerInventory.removePattern(CharPatternID);
}
