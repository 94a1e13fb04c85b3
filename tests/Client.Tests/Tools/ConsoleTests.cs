using Everglow.Tools;
using Everglow.Ui;

namespace Everglow.Client.Tests.Tools;

/// <summary>The developer console.</summary>
public sealed class ConsoleTests : OnBareServer
{
    [Fact]
    public void Buttons_send_the_numbers_that_stand_in_their_fields_and_nothing_without_one()
    {
        server.Arrival = server.Arrival.Replace("\"uid\":5,", "\"uid\":5,\"intAccessLevel\":30,");
        game.Enter();
        int before = server.Heard.Count;
        game.Do(static () =>
        {
            var console = GameWindows.Open<DevConsole>()!;
            foreach (string shop in (string[])["", "12a", "-4", "412"])
            {
                console.shopID.Text = shop;
                console.shopClicked();
            }
            foreach (var (first, last) in ((string, string)[])[("", "3"), ("1", "999999999"), ("120", "118"), ("7", "")])
            {
                (console.questIDL.Text, console.questIDH.Text) = (first, last);
                console.QuestClicked();
            }
            (console.ddlEnhType.Value, console.ddlEquipSpot.Value, console.enhQty.Text) = (3, 2, "10");
            console.EnhClicked();
            console.mapEditor();
            var editor = GameWindows.Find<MapEditor>()!;
            editor.MonID.Text = "101";
            editor.InsertMonClick();
        });
        game.Until(() => server.HasHeard("cmd"), "the last request");
        Assert.Equal(["loadShop 412", "getQuests 118 119 120", "getQuests 7", "equipEnh 3 4 10", "cmd dbspawn   0 101"],
            server.Heard.Skip(before).Select(static one => $"{one.Cmd} {string.Join(' ', one.Words)}"));
    }
}
