using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Hud;
using Everglow.Social;
using Everglow.Tools;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Tools;

/// <summary>Players meet none of the tools for staff, whatever they do and whatever the server says.</summary>
public sealed class NoStaffTests : OnBareServer
{
    static readonly string[] Commands = ["/dev", "/devmode", "/devon", "/togglepads", "/noclip", "/clearcache"];

    [Fact]
    public void Neither_commands_nor_buttons_nor_messages_bring_them()
    {
        game.Enter();
        int before = server.Heard.Count;
        game.Do(static () =>
        {
            foreach (string command in Commands) UIChat.sendCommand(command);
            UIMiniMenu.Instance!.ToggleDevClones();
            UIMiniMenu.Instance.ToggleDevMode();
            GameWindows.Open<DevConsole>();
            GameWindows.Open<MapEditor>();
        });
        TellAndWait(
            """{"Cmd":"cloneState","live":true,"max":3,"clones":[{"n":1,"uid":5}]}""",
            """{"Cmd":"MapPadData","padData":{"1":{"ID":1,"Frame":"Enter","NPCData":[{"ID":101}]}}}""",
            """{"Cmd":"EditResponse","success":true}""", """{"Cmd":"EditResponse","msg":"No."}""",
            """{"Cmd":"sfInit"}""", """{"Cmd":"getMonBranch"}""");
        Assert.False(DevMode.IsOn);
        Assert.False(GameWindows.IsAnyAlone);
        Assert.Null((object?)GameWindows.Find<UIDevClonePanel>() ?? GameWindows.Find<DevConsole>() ?? (object?)GameWindows.Find<NPCEdit>());
        Assert.Null(Scenes.First<DevMapText>());
        Assert.Null(ResponseCloneState.Latest);
        Assert.Empty(server.Heard.Skip(before));
    }
}
