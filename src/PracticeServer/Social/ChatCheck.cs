namespace Everglow.PracticeServer;

/// <summary>Checks the lines of the companions, commands, and the length of all texts.</summary>
sealed class ChatCheck(Report report, Names names)
{
    const string File = "chat.json";
    const int LongestLine = 110;

    readonly WorldData data = names.Data;

    public void Run()
    {
        var chat = data.Chat;
        report.Unique(File, "commands", chat.commands.SelectMany(c => c.aliases.Prepend(c.name))
            .Concat(chat.emotes.Select(e => e.slashCommand[1..])));
        var poses = chat.emotes.Select(e => e.animationState).ToHashSet();
        foreach (var step in chat.acts.Values.Concat(chat.moments.Select(m => m.@do)).SelectMany(steps => steps))
            if (step.emotea is { } emote && !poses.Contains(emote)) report.Bad(File, "acts", $"there is no emote {emote}");
        foreach (var companion in chat.companions) Companion(companion, chat);

        foreach (var (file, content) in data.Files.Where(f => f.Key is not ("places.json" or "cutscenes.json" or "forge.json")))
            foreach (var text in content.Descendants().OfType<JProperty>().Where(p => p.Value.Type == JTokenType.String))
                if (Known.Lengths.TryGetValue(text.Name, out int fits) && ((string)text.Value!).Length > fits)
                    report.Bad(file, text.Path, $"has {((string)text.Value!).Length} letters, {fits} fit");
    }

    void Companion(Character companion, ChatFile chat)
    {
        string name = companion.Name;
        foreach (var answer in companion.answers)
            if (answer.@do is { } act && !chat.acts.ContainsKey(act)) report.Bad(File, name, $"does not know how to {act}");
        foreach (string words in chat.acts.Values.SelectMany(steps => steps).Select(s => s.say).OfType<string>())
            if (companion.Lines(words) == null) report.Bad(File, name, $"has no words for {words}");
        foreach (var (spot, item) in companion.equips)
            if (data.Items[item].EquipSpot != spot) report.Bad(File, name, $"cannot wear {item} there");
        string[][] lists = [companion.greet, companion.idle, companion.fight, companion.fallback, .. companion.answers.Select(a => a.say)];
        foreach (string line in lists.SelectMany(lines => lines).Where(line => line.Length > LongestLine))
            report.Bad(File, name, $"talks too long: {line}");
    }
}
