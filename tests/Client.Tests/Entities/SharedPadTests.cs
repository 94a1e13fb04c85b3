using System.Numerics;
using Everglow.Entities;
using Everglow.World;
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

    [Fact]
    public void Of_forty_who_arrive_together_each_finds_a_place_of_his_own()
    {
        game.Enter();
        var places = new List<Vector2>();
        for (int before = 0; before < 40; before++)
        {
            game.Do(static () => new ResponseCellJoin { Frame = "Enter", Pad = "Spawn" }.Execute());
            game.Frames(2);
            var place = Entity.mainPlayer!.getPosition();
            Assert.All(places, other => Assert.True(Vector2.Distance(other, place) > 0.9f, $"{before}: {place}"));
            places.Add(place);
            Tell(BareServer.Guest(100 + before, "Friend" + before, -8, -11));
            Area.currentArea!.Newcomers.Clear();
        }
    }
}
