namespace Everglow.Social;

public sealed class ResponseGuildRemove : Response
{
    public int UserID;

    public ResponseGuildRemove() => Cmd = "guildRemove";

    /// <summary>Who is removed himself sees it at the next sign-in.</summary>
    public override void Execute()
    {
        if (UserID != Entities.Entity.mainPlayer?.ID) Entities.Guild.Mine?.removeMember(UserID);
    }
}
