using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Social;

public sealed class ResponseEmote : Response
{
    public string? strEmote;
    public int userID;

    public ResponseEmote() => Cmd = "emotea";

    public override void Execute()
    {
        Log.Info("Chat Message RECEIVED >> " + strEmote);
        if (EmoteManager.Instance?.EmoteAnimationStateExists(strEmote) != true) Log.Info("Invalid Emote: " + strEmote);
        else Entity.getPlayer(userID)?.doEmote(strEmote!, false);
    }

    /// <summary>An emote of this client's own player.</summary>
    public ResponseEmote(string emote) : this() => (strEmote, userID) = (emote, Entity.mainPlayer?.ID ?? 0);
}
