using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;

namespace Everglow.Client.Tests.Tools;

public sealed class StaffPageTests : IDisposable
{
    readonly GameRun game = new();

    [Fact]
    public async Task The_button_beside_the_name_of_the_map_opens_its_page()
    {
        var opened = new List<string>();
        game.Enter("StaffNora");
        game.Do(() => DevMode.Switch(true));
        game.Frames(5);
        var button = (UiRect)Scenes.Find("AreaLine/Page")!.Transform;
        Desktop.Opened.Add(opened.Add);
        FakeDevices.Move(button.RootCanvas!.WorldToScreen(button.ToWorld(button.Area.Center)));
        FakeDevices.Press("<Mouse>/leftButton");
        game.Frames(3);
        FakeDevices.Release("<Mouse>/leftButton");
        game.Frames(3);
        Desktop.Opened.Remove(opened.Add);
        using var http = new HttpClient();
        var page = http.GetStringAsync(Assert.Single(opened));
        game.Until(() => page.IsCompleted, "the page");
        Assert.Contains("Tallowby", await page);
    }

    public void Dispose() => game.Dispose();
}
