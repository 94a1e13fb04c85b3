using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>The first steps after the sign-in.</summary>
static class Arrival
{
    public static void SendAgain(GameWorld world, Hero hero, Request request) => hero.Send(Records.InitPlayer(hero, world.Data));

    public static void FirstJoin(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not null) return;
        var data = world.Data;
        hero.Send(hero.Quests.Record(data));
        hero.Send(new JObject(new JProperty("Cmd", "defaultclasses"), data.Classes["defaultclasses"]!.Children()));
        var start = data.Start;
        world.Enter(hero, data.Maps[(string)start["map"]!], (string)start["Frame"]!, (string)start["Pad"]!);
        Social.TellFriends(world, hero, "Practice");
        Tasks.Progress(world, hero, TaskKind.Login, 0);
    }
}
