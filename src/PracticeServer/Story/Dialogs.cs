using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>Dialogs and cutscenes, which are sent to clients as JSON texts.</summary>
static class Dialogs
{
    [Request("getApop")]
    static void Get(GameWorld world, Hero hero, Request request)
    {
        var found = new JObject();
        foreach (string id in request.Words.SelectMany(w => w.Split(',')).Distinct().Take(100))
            if (world.Data.Dialogs.dialogs.TryGetValue(id, out var dialog))
                found[id] = dialog.Json.ToString(Formatting.None).Replace("$images", world.Data.Images);
        hero.Send(new JObject { ["Cmd"] = "getApop", ["apopData"] = found });
    }

    [Request("openApopQO")]
    static void Open(GameWorld world, Hero hero, Request request)
    {
        Quests.Advance(world, hero, ObjectiveKind.Dialog, request.Text(0));
        Tasks.Progress(world, hero, TaskKind.OpenApop, request.Int(0));
        // The client opens the dialog only when told to.
        if (world.Data.Dialogs.dialogs.ContainsKey(request.Text(0)))
            hero.Send(new JObject { ["Cmd"] = "OpenApop", ["ApopID"] = request.Int(0), ["MonMapID"] = request.Int(1) });
        else Talking.Warn(hero, "They have nothing to say.");
    }

    [Request("getDialog")]
    static void GetCutscene(GameWorld world, Hero hero, Request request)
    {
        // An empty text says that there is no such cutscene, so that the client does not wait.
        string text = world.Films.Find(request.Text(0)) ?? "";
        hero.Send(new JObject { ["Cmd"] = "getDialog", ["data"] = new JObject { ["ID"] = request.Int(0), ["JsonText"] = text } });
    }

    [Request("getCutscene")]
    static void GetCinematic(GameWorld world, Hero hero, Request request)
    {
        if (world.Data.Cutscenes.cinematics.TryGetValue(request.Text(0), out var film))
            hero.Send(new JObject { ["Cmd"] = "getCutscene", ["data"] = world.Data.WithArchives(film.Copy()) });
        else if (world.Data.Cutscenes.talks.TryGetValue(request.Text(0), out var talk))
            hero.Send(new JObject { ["Cmd"] = "getCutscene", ["cutsceneData"] = talk.Copy() });
        else hero.Send(new JObject { ["Cmd"] = "getCutscene" });
    }

    [Request("watchCutscene")]
    static void CutsceneWatched(GameWorld world, Hero hero, Request request) =>
        Quests.Advance(world, hero, ObjectiveKind.Cutscene, request.Text(0));
}
