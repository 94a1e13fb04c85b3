using System.Text.RegularExpressions;
using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.SignIn;
using Everglow.Ui;

namespace Everglow.Client.Tests.World;

/// <summary>What "docs/servers.md" tells operators to send, and servers that do less.</summary>
public sealed partial class ServersPageTests : OnBareServer
{
    [GeneratedRegex("(?:^    .*\n)+", RegexOptions.Multiline)] private static partial Regex Block();
    [GeneratedRegex("\n(?=\\{)")] private static partial Regex NextExample();

    /// <summary>The examples of the page, each whole.</summary>
    static List<string> ReadExamples()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "docs", "servers.md"))) folder = folder.Parent!;
        string page = File.ReadAllText(Path.Combine(folder.FullName, "docs", "servers.md"));
        List<string> examples = [.. Block().Matches(page).SelectMany(block => NextExample().Split(block.Value.Replace("\n    ", "\n")[4..]))
            .Select(static text => text.Trim())];
        string character = examples.Find(static text => text.StartsWith("""{"charid":""", StringComparison.Ordinal))!;
        return examples.ConvertAll(text => text.Replace("CHARACTER", character));
    }

    [Fact]
    public void The_examples_for_operators_let_a_player_in_and_show_him_another_one()
    {
        var examples = ReadExamples();
        string Example(string start) => examples.Single(text => text.StartsWith(start, StringComparison.Ordinal));
        string Message(string cmd) => Example($$"""{"Cmd": "{{cmd}}",""");
        server.Answer("Login", Message("loginResponse"), Message("initPlayer"));
        server.Answer("firstJoin", Message("AreaJoin"));
        server.Answer("moveToCell", Message("CellJoin"));
        Assert.Contains(Wire.Read<List<GameVar>>(Example("[{\"sInfo\""))!,
            static it => it.sInfo == "everglowClientVersion" && UILogin.IsAllowed(Main.Version, it.live!));
        Assert.Equal("Rowan", Wire.Read<LoginData>(Example("""{"bSuccess": true,"""))!.account!.chars![0].Name);
        Assert.NotEmpty(Wire.Read<CharCreateHairAndItems>(Example("""{"character_bundle":"""))!.hairs);
        game.Enter();
        Tell(Message("AreaAdd").Replace("\"uid\": 5, \"Name\": \"Rowan\"", "\"uid\": 6, \"Name\": \"Marla\""));
        var marla = Entity.getPlayer("Marla")!;
        game.Until(() => marla.avt is { isLoading: false }, "Marla");
        Tell(Message("movement"), Message("chatm"));
        game.Until(() => marla.eGO!.Transform.Position.X > 4, "Marla on her way");
        Tell(Message("stopWalk"), Message("CellMove"), Message("AreaRemove"));
        Assert.Null(Entity.getPlayer("Marla"));
    }

    [Theory]
    [InlineData("Login")]
    [InlineData("firstJoin")]
    public void A_server_that_lets_the_player_wait_without_a_word_is_named_as_the_reason(string request)
    {
        server.Answer(request);
        game.Until(() => Scenes.First<UILoginActions>() != null, "the login");
        game.Do(static () => Scenes.First<UILoginActions>()!.Login("Rowan", "lantern"));
        game.Until(static () => GameRun.State == "CharSelect", "the character");
        game.Do(static () => Scenes.First<CharacterSelect>()!.GoPlay());
        game.Until(static () => UILoader.LoadingProgressMsg.Contains("has not answered"), "the reason");
    }
}
