namespace Everglow.Entities;

public sealed class RequestLogin(string unm, string sToken) : Request("Login", SKEY, unm, sToken);
public sealed class RequestEmote(string name) : Request("emotea", name);
public sealed class RequestGetPlayerTitles() : Request("getPlayerTitles");

public sealed class RequestSavePlayerTitle(string title) : Request<ResponseSavePlayerTitle>("savePlayerTitle", title)
{
    public override bool IsAnswer(ResponseSavePlayerTitle response) => response.IsOwn;
    public override bool IsRefusedInChat => true;
}

public sealed class RequestStartCharge(int slot, string targetString) : Request("startCharge", slot, targetString);
public sealed class RequestCancelCharge(int slot) : Request("cancelCharge", slot);
public sealed class RequestKillTarget(string targetString) : Request("tKill", targetString);

/// <summary>Where the player is and is going.</summary>
/// <remarks>The footprint is sent on maps whose geometry the server holds, the facing once the player is drawn.</remarks>
public sealed class RequestMovement : Request
{
    public RequestMovement(ComVector2 position, ComVector2 direction) : base("mv", position.x, position.y, direction.x, direction.y)
    {
        if (Entity.mainPlayer is not { } player) return;
        if (Entity.mapHasGeometry)
        {
            var footprint = player.GetFootprintLocalPosition();
            Params!.AddRange([Text(footprint.X), Text(footprint.Y)]);
        }
        if (player.getGameObject() is { } figure) Params!.Add(figure.Transform.Scale.X < 0 ? "-1" : "1");
        player.storePosition(position.x, position.y);
    }
}
