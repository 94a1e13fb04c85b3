/*
 * Checks the chat data and then the length of texts across the world's files. Run first compares
 * commands, emotes and acts with each other, then goes through the companions with their answers,
 * clothes and lines. The last loop is independent of the chat and measures each named text against
 * Known.Lengths.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Check;

/// <summary>Companions' words, commands, and whether every text fits.</summary>
sealed class TextCheck(Report report, Names names)
{
    /// <summary>
    /// Counted in characters; a line of exactly 110 still passes.
    /// </summary>
    const int LongestLine = 110;

    public void Run()
    {
        var (data, chat) = (names.Data, names.Data.Chat);
        // Commands, their aliases and emotes share one set of names. The first character of
        // slashCommand is cut off, so an emote "/wave" collides with a command or alias "wave".
        report.Unique("chat.json", "commands", chat["commands"]!.SelectMany(c => c["aliases"]!.Select(a => (string)a!).Prepend((string)c["name"]!))
            .Concat(chat["emotes"]!.Select(e => ((string)e["slashCommand"]!)[1..])));
        var poses = chat["emotes"]!.Select(e => (string)e["animationState"]!).ToHashSet();
        foreach (var step in Names.Walk(chat["acts"]!).Concat(Names.Walk(chat["moments"]!)))
            if ((string?)step["emotea"] is { } emote && !poses.Contains(emote)) report.Bad("chat.json", "acts", $"there is no emote {emote}");

        foreach (var companion in chat["companions"]!)
        {
            var name = (string)companion["Name"]!;
            // "do" must name a key of "acts"; answers that only speak have none.
            foreach (var answer in companion["answers"]!)
                if ((string?)answer["do"] is { } act && chat["acts"]![act] is null) report.Bad("chat.json", name, $"does not know how to {act}");
            // Acts name their words by key, and each companion must have an entry for every such
            // key, whether or not its own answers lead to that act.
            foreach (var words in Names.Walk(chat["acts"]!).Select(s => (string?)s["say"]).OfType<string>())
                if (companion[words] is null) report.Bad("chat.json", name, $"has no words for {words}");
            // Unlike the check of monsters' clothes, this one indexes data.Item directly, so the
            // item must exist.
            foreach (var worn in ((JObject)companion["equips"]!).Properties())
                if (data.Item[(int)worn.Value]["EquipSpot"]!.ToString() != worn.Name) report.Bad("chat.json", name, $"cannot wear {worn.Value} there");
            // The four lists must be there for each companion, though they may be empty.
            foreach (var line in new[] { "greet", "idle", "fight", "fallback" }.SelectMany(l => companion[l]!)
                .Concat(companion["answers"]!.SelectMany(a => a["say"]!)).Select(l => (string)l!))
                if (line.Length > LongestLine) report.Bad("chat.json", name, $"talks too long: {line}");
        }

        // Limits go by the property's name, at any depth and in any of these files. A limit of 20
        // lets 20 letters pass and reports 21. Strings that stand directly in an array have no
        // name and are not measured.
        foreach (var (file, content) in new[]
        {
            ("items", data.Items), ("gems", data.Gems), ("shops", data.Shops), ("classes", data.Classes), ("monsters", data.Monsters),
            ("quests", data.Quests),
            ("tasks", data.Tasks), ("achievements", data.Achievements), ("dialogs", data.Dialogs), ("chat", data.Chat)
        })
            foreach (var text in content.Descendants().OfType<JProperty>().Where(p => p.Value.Type == JTokenType.String))
                if (Known.Lengths.TryGetValue(text.Name, out var fits) && ((string)text.Value!).Length > fits)
                    report.Bad(file + ".json", text.Path, $"has {((string)text.Value!).Length} letters, {fits} fit");
    }
}
