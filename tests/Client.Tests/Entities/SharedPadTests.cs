using System.Numerics;
using Everglow.Entities;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Entities;

/// <summary>Servers that put everybody on the same pad, with or without its position. Players step aside by themselves.</summary>
public sealed class SharedPadTests : OnBareServer
{
    [Theory]
    [InlineData(true, "\"x\":-8,\"y\":-11,")]
    [InlineData(true, "")]
    [InlineData(false, "\"x\":-8,\"y\":-11,")]
    [InlineData(false, "")]
    public void Of_friends_who_arrive_together_the_first_keeps_his_place_however_slowly_his_map_loads(bool isFriendFirst, string place)
    {
        string friend = BareServer.Guest(7, "Marla", -8, -11).Replace("\"x\":-8,\"y\":-11,", place);
        string moves = $$"""{"Cmd":"CellMove","unm":"Marla",{{place}}"Frame":"Enter","Pad":"Spawn"}""";
        const string In = """{"Cmd":"CellJoin","Frame":"Enter","Pad":"Spawn"}""";
        if (isFriendFirst)
            server.Square = server.Square.Replace("\"monBranch\"", $"\"uoBranch\":[{JObject.Parse(friend)["userData"]}],\"monBranch\"");
        server.Answer("moveToCell", isFriendFirst ? [In] : [friend, moves, In]);
        game.Enter();
        float away = Vector2.Distance(new(-8, -11), Entity.mainPlayer!.getPosition());
        Assert.InRange(away, isFriendFirst ? 3.9f : 0, isFriendFirst ? 7 : 0.1f);
    }
}
