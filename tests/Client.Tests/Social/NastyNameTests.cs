using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Items;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Client.Tests.Social;

/// <summary>Players who choose names that would cover everybody's screen.</summary>
public sealed class NastyNameTests : OnBareServer
{
    /// <summary>Tags, several lines, and more letters than fit anywhere.</summary>
    static readonly string Nasty = "<size=6000%>Xx\\n\\n" + new string('w', 400);

    readonly SortedSet<string> shown = [], faults = [];

    /// <summary>Finds labels whose text is larger than they are, or than their font.</summary>
    void Look(string where)
    {
        game.Frames(15);
        var labels = new List<TextLabel>();
        Scenes.All(labels);
        foreach (var label in labels.Where(static label => label.Text.Contains("wwwwwwww", StringComparison.OrdinalIgnoreCase)))
        {
            string name = $"{label.Object.Name} in {label.Transform.Parent!.Parent!.Object.Name}";
            shown.Add(name);
            var (text, room) = (label.Layout.Bounds, label.Rect.Size);
            float largest = 0;
            foreach (var glyph in label.Layout.Glyphs) largest = MathF.Max(largest, glyph.Size);
            if (largest > label.Size + 0.1f || text.Width > room.X + 2 || text.Height > room.Y * 1.2f + 2)
                faults.Add($"{where}: {name} has letters of {largest:0} in {text.Size:0}, but only room for {room:0}");
        }
    }

    [Fact]
    public void Names_are_shown_as_they_are_written_and_in_their_place()
    {
        string friend = $$"""{"ID":8,"Name":"{{Nasty}}","Server":"{{Nasty}}","Level":4}""";
        string member = $$"""{"ID":8,"Rank":1,"userName":"{{Nasty}}","Server":"{{Nasty}}"}""";
        string users = $$"""{"5":{"ID":5,"Rank":3,"userName":"{{Nasty}}"},"8":{{member}}}""";
        server.Arrival = server.Arrival
            .Replace("\"Name\":\"Rowan\"", $"\"Name\":\"{Nasty}\",\"Title\":\"{Nasty}\"", StringComparison.Ordinal)
            .Replace("\"playerInfo\":{", $$$"""
            "friends":[{{{friend}}}],
            "playerInfo":{"Title":"{{{Nasty}}}","guild":{"ID":4,"Name":"{{{Nasty}}}","MOTD":"{{{Nasty}}}","Users":{{{users}}}},
            """, StringComparison.Ordinal);
        server.Answer("getItemSponsors", words => [$$"""{"Cmd":"getItemSponsors","ItemID":{{words[0]}},"Sponsors":["{{Nasty}}:true"]}"""]);
        server.Answer("inspectPlayer", """{"Cmd":"inspectPlayer","items":[]}""");
        server.Answer("getPlayerTitles", $$"""{"Cmd":"getPlayerTitles","Titles":["{{Nasty}}"]}""");
        game.Enter();
        string guest = BareServer.Guest(8, Nasty + "y", 0, -9);
        Tell(guest.Replace("\"strGender\"", $"\"Title\":\"{Nasty}\",\"strGender\"", StringComparison.Ordinal));
        Look("square");
        foreach (string channel in (string[])["zone", "whisper", "party", "guild", "Admin", "server"])
        {
            Tell($$"""{"Cmd":"chatm","channel":"{{channel}}","Name":"{{Nasty}}","tName":"{{Nasty}}","msg":"{{Nasty}}"}""");
            Look(channel);
        }
        Tell($$"""{"Cmd":"pa","pid":3,"owner":"{{Nasty}}","members":[{"name":"{{Nasty}}"},{"name":"Z{{Nasty}}","map":"far"}]}""");
        Look("party");
        Tell($$"""{"Cmd":"pi","leaderName":"{{Nasty}}","ownerID":8}""");
        Look("party invitation");
        game.Do(UIPartyInvitePopup.DestroyAllOpenPopups);
        string[] questions =
        [
            $$"""{"Cmd":"requestFriend","unm":"{{Nasty}}"}""", $$"""{"Cmd":"summonInvite","summonerName":"{{Nasty}}"}""",
            $$"""{"Cmd":"guildinvite","guildID":4,"owner":"{{Nasty}}","gName":"{{Nasty}}"}""",
        ];
        foreach (string asks in questions)
        {
            Tell(asks);
            Look("question");
            game.Do(() => UIConfirmation.instance?.ClickNo());
        }
        var other = Entity.AllPlayers().First(static one => one.ID == 8);
        game.Do(() => Entity.mainPlayer!.target = other);
        Look("target");
        game.Do(static () => UIChat.Instance!.inputText.Activate());
        FakeDevices.Type("/w ");
        Look("suggestions");
        game.Do(static () => UIChat.Instance!.inputText.Deactivate());
        game.Do(() => HUDCanvas.SpawnContextMenu(HUDCanvas.ContextMenuTypes.TargetPlayer, other.Name));
        Look("menu");
        game.Do(PopupMenu.Close);
        game.Do(static () => UIMiniMenu.OpenYourHeroStat());
        Look("own sheet");
        game.Do(static () => GameWindows.Find<UICharacterCanvas>()!.ToggleTitles());
        Look("titles");
        game.Do(() => UICharacterCanvas.InspectOtherPlayer(other));
        Look("sheet");
        game.Do(static () => GameWindows.Find<UICharacterCanvas>()!.Object.Destroy());
        foreach (var mode in Enum.GetValues<FriendListUI.Mode>())
        {
            game.Do(() => UIWindowManager.instance!.ShowFriendList(mode));
            Look("list " + mode);
        }
        game.Do(static () => UIWindowManager.instance!.ShowHero());
        for (int i = 0; i < 5; i++)
        {
            game.Do(() => UIWindowManager.instance!.YourHeroInstance!.GetBelow<UIYourHero>(true)!.ShowTab(i));
            Look("hero " + i);
        }
        game.Do(() => UIReportPlayerPopup.OpenReportPanel(other.Name));
        Look("report");
        game.Do(() => ItemPreviewNew.Open(Entity.myPlayerData.playerInventory.First()));
        game.Frames(20);
        game.Do(() => ItemPreviewNew.current!.sponsors.sponsorsButton.Clicked.Raise());
        Look("sponsors");
        game.Do(static () => UIWindowManager.instance!.ShowOptions());
        Look("options");
        Assert.Empty(faults);
        Assert.True(shown.Count > 20, $"only {shown.Count} labels show a name: {string.Join(", ", shown)}");
    }
}
