using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Ui;
using Everglow.World;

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
        FakeDevices.Move(button.AreaOnScreen().Center);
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

    [Fact]
    public void The_whole_sign_beside_a_speech_bubble_belongs_to_the_page_and_not_to_the_dialog()
    {
        game.Enter("StaffNora");
        game.Do(() => DevMode.Switch(true));
        game.Frames(5);
        var sign = Scenes.Find("m:3")!.GetBelow<WebEditButton>()!;
        foreach (float x in (float[])[-0.45f, 0, 0.45f])
        {
            var at = sign.Transform.ToWorld(new(x, 0));
            Assert.Same(sign.Object, WorldPointer.FindThing(at)?.Object);
        }
    }

    public void Dispose() => game.Dispose();
}
