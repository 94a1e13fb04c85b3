using System.Text.RegularExpressions;

namespace Everglow.PracticeServer.Tests;

/// <summary>What only staff may do: all that the folder "Staff" handles, and the commands that are listed with an access level.</summary>
public sealed partial class AccessTests
{
    static readonly string content = ContentFolder.Find(null);

    [GeneratedRegex("""\b(Request|Command)\(("[^)]+")\)""")]
    private static partial Regex Handled();

    static IEnumerable<string[]> OfStaff()
    {
        foreach (string file in Directory.EnumerateFiles(Path.Combine(content, "../src/PracticeServer/Staff"), "*.cs"))
            foreach (Match found in Handled().Matches(File.ReadAllText(file)))
                foreach (string name in found.Groups[2].Value.Split(',').Select(name => name.Trim(' ', '"')))
                    yield return found.Groups[1].Value == "Command" ? ["cmd", name] : [name];
        foreach (var command in new WorldData(content, new Uri("http://localhost/")).Chat.commands.Where(command => command.access > 0))
            foreach (string name in command.aliases.Prepend(command.name)) yield return ["cmd", name];
        yield return ["tKill", "m:1"];
    }

    [Fact]
    public async Task Players_are_refused_everything_that_is_for_staff()
    {
        using var host = PracticeHost.Start(new PracticeOptions { Trouble = "" });
        using var nora = await new RawPlayer(host, "Nora").Arrive();
        var requests = OfStaff().ToList();
        Assert.Contains(["sfDel"], requests);

        var carriedOut = new List<string>();
        foreach (string[] request in requests)
        {
            nora.Send(request[0], request[1..]);
            nora.Send("cmd", "time");
            bool isRefused = false;
            await nora.Next("chatm", line =>
            {
                isRefused |= (string?)line["msg"] == "You need more keys for that.";
                return ((string?)line["msg"])!.StartsWith("It is evening", StringComparison.Ordinal);
            });
            if (!isRefused) carriedOut.Add(string.Join(' ', request));
        }
        Assert.Empty(carriedOut);
    }

    [Fact]
    public async Task Staff_who_only_ask_for_their_level_keep_it()
    {
        using var host = PracticeHost.Start(new PracticeOptions { Trouble = "" });
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        nora.Send("cmd", "level", "7");
        nora.Send("cmd", "level");
        Assert.Equal("You are level 7.",
            (string?)(await nora.Next("chatm", line => ((string?)line["msg"])!.Contains("level", StringComparison.Ordinal)))["msg"]);
    }
}
