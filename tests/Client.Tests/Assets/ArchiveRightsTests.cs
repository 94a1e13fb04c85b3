using Everglow.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Photos;
using Everglow.Scripts;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Client.Tests.Assets;

/// <summary>What downloaded archives cannot reach, because whoever made them may mean harm.</summary>
public sealed class ArchiveRightsTests
{
    /// <summary>Areas with secrets, choices and tools of the player or of staff.</summary>
    static readonly string[] Closed =
    [
        "Settings", "Social", "Hud", "Events", "Offers", "Editing", "Looks", "Photos", "Options", "SignIn", "Start", "Staff", "Tools",
        "Forge", "Films",
    ];

    [Fact]
    public void Windows_forms_and_tools_are_not_for_archives()
    {
        var open = typeof(Main).Assembly.GetTypes().Where(ForArchivesAttribute.IsOn).ToList();
        Assert.NotEmpty(open);
        Assert.DoesNotContain(open, static type => type.IsSubclassOf(typeof(UIWindow)) || Closed.Contains(type.Namespace!.Split('.')[1]));
        // A map that is typed into could ask for the password, and tell it to its server letter by letter.
        Assert.False(ForArchivesAttribute.IsOn(typeof(TextInput)));
    }

    [Theory]
    [InlineData("/screenshot")]
    [InlineData("//ScreenShot now")]
    public void A_map_cannot_type_the_commands_of_the_game_itself(string line)
    {
        using var game = new GameRun();
        game.Enter();
        game.Do(() => new SceneObject("Robber").Add<AS_PlayerSaytoChat>().message = line);
        game.Do(static () => Scenes.Find("Robber")!.Get<AS_PlayerSaytoChat>()!.StartAction());
        game.Frames(3);
        Assert.False(ScreenshotModeManager.IsActive);
        game.Do(() => UIChat.sendCommand(line));
        Assert.True(ScreenshotModeManager.IsActive);
    }
    [Fact]
    public void A_map_cannot_use_the_rights_of_staff_who_visit_it()
    {
        ChatCommandCatalog.AddServerCommands([new() { name = "banish", access = 60, aliases = ["bn"] }, new() { name = "greet" }]);
        Assert.Equal([false, false, true], new[] { "/banish", "/BN", "/greet" }.Select(UIChatActions.IsForArchives));
        ChatCommandCatalog.ClearServerCommands();
    }
}
