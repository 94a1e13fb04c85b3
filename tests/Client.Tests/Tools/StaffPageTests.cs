using Everglow.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Ui;

namespace Everglow.Client.Tests.Tools;

public sealed class StaffPageTests : IDisposable
{
    readonly GameRun game = new();

    [Fact]
    public async Task The_button_beside_the_name_of_the_map_opens_its_page()
    {
        string address = "";
        void Hear(string opened) => address = opened;
        game.Enter("StaffNora");
        game.Do(() => DevMode.Switch(true));
        Desktop.Opened.Add(Hear);
        game.Do(() =>
        {
            using (PlayerPress.Handle()) Scenes.Find("AreaLine/Page")!.Get<WebEditButton>()!.Clicked();
        });
        Desktop.Opened.Remove(Hear);
        using var http = new HttpClient();
        var page = http.GetStringAsync(address);
        game.Until(() => page.IsCompleted, "the page");
        Assert.Contains("Tallowby", await page);
    }

    public void Dispose() => game.Dispose();
}
