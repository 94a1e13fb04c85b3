using System.Text.RegularExpressions;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Items;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Client.Tests.Social;

/// <summary>Players who choose names that would cover everybody's screen, or lead away from the game.</summary>
public sealed class NastyNameTests : OnBareServer
{
    /// <summary>Tags, several lines, and more letters than fit anywhere.</summary>
    static readonly string Nasty = "<size=6000%>Xx\\n\\n" + new string('w', 400);

    readonly SortedSet<string> shown = [], faults = [];
    string sought = "wwwwwwww";

    /// <summary>Finds labels with such a name.</summary>
    void Look(string where)
    {
        game.Frames(15);
        var labels = new List<TextLabel>();
        Scenes.All(labels);
        foreach (var label in labels)
        {
            if (!Regex.Replace(label.Text, "<link[^>]*>", "").Contains(sought, StringComparison.OrdinalIgnoreCase)) continue;
            string name = $"{label.Object.Name} in {label.Transform.Parent!.Parent!.Object.Name}";
            shown.Add(name);
            if (FaultOf(label) is { } fault) faults.Add($"{where}: {name} {fault}");
        }
    }

    /// <summary>Whether a text is larger than its label, or than its font.</summary>
    static string? FaultOf(TextLabel label)
    {
        var (text, room) = (label.Layout.Bounds, label.Rect.Size);
        float largest = 0;
        foreach (var glyph in label.Layout.Glyphs) largest = MathF.Max(largest, glyph.Size);
        return largest > label.Size + 0.1f || text.Width > room.X + 2 || text.Height > room.Y * 1.2f + 2
            ? $"has letters of {largest:0} in {text.Size:0}, but only room for {room:0}" : null;
    }

    [Fact]
    public void Names_are_shown_as_they_are_written_and_in_their_place()
    {
        Meet(Nasty, Nasty, Nasty);
        Assert.Empty(faults);
        Assert.True(shown.Count > 20, $"only {shown.Count} labels show a name: {string.Join(", ", shown)}");
    }

    [Theory, InlineData("Lamps.gg/AbC"), InlineData("𝐁𝐨𝐥𝐥𝐨𝐜𝐤𝐬")]
    public void Nobody_reads_an_address_or_a_rude_word_in_a_name(string name)
    {
        sought = name[..6];
        Meet("Rowan", name, "The lanterns burn");
        Assert.Empty(shown);
    }

    [Fact]
    public void Names_and_titles_without_end_are_cut_before_anything_reads_them()
    {
        string endless = string.Concat(Enumerable.Repeat("shit.", 1_000_000));
        double before = ProcessorTime.Now;
        Assert.Equal((100, 100), (PlayerNames.Shown(endless).Length, PlayerNames.ShownTitle(endless).Length));
        Assert.InRange(ProcessorTime.Now - before, 0, 1);
    }

    /// <summary>Opens whatever shows the names of players.</summary>
    /// <param name="own">The player's own name.</param>
    /// <param name="other">That of all others.</param>
    /// <param name="words">Whatever else they and the server say.</param>
    void Meet(string own, string other, string words)
    {
        string friend = $$"""{"ID":8,"Name":"{{other}}","Server":"{{words}}","Level":4}""";
        string member = $$"""{"ID":8,"Rank":1,"userName":"{{other}}","Server":"{{words}}"}""";
        string users = $$"""{"5":{"ID":5,"Rank":3,"userName":"{{own}}"},"8":{{member}}}""";
        server.Arrival = server.Arrival
            .Replace("\"Name\":\"Rowan\"", $"\"Name\":\"{own}\",\"Title\":\"{words}\"", StringComparison.Ordinal)
            .Replace("\"playerInfo\":{", $$$"""
            "friends":[{{{friend}}}],
            "playerInfo":{"Title":"{{{words}}}","guild":{"ID":4,"Name":"{{{other}}}","MOTD":"{{{other}}}","Users":{{{users}}}},
            """, StringComparison.Ordinal);
        server.Answer("getItemSponsors", words => [$$"""{"Cmd":"getItemSponsors","ItemID":{{words[0]}},"Sponsors":["{{other}}:true"]}"""]);
        server.Answer("inspectPlayer", """{"Cmd":"inspectPlayer","items":[]}""");
        server.Answer("getPlayerTitles", $$"""{"Cmd":"getPlayerTitles","Titles":["{{words}}"]}""");
        game.Enter();
        string guest = BareServer.Guest(8, other + "y", 0, -9);
        Tell(guest.Replace("\"strGender\"", $"\"Title\":\"{other}\",\"strGender\"", StringComparison.Ordinal));
        Look("square");
        foreach (string channel in (string[])["zone", "whisper", "party", "guild", "Admin", "server"])
        {
            Tell($$"""{"Cmd":"chatm","channel":"{{channel}}","Name":"{{other}}","tName":"{{other}}","msg":"{{other}} waves"}""");
            Look(channel);
        }
        Tell($$"""{"Cmd":"chatm","channel":"server","msg":"About: {{other}}q (far away)","filled":["{{other}}q"]}""");
        Look("people elsewhere");
        Tell($$"""{"Cmd":"pa","pid":3,"owner":"{{other}}","members":[{"name":"{{other}}"},{"name":"Z{{other}}","map":"far"}]}""");
        Look("party");
        Tell($$"""{"Cmd":"pi","leaderName":"{{other}}","ownerID":8}""");
        Look("party invitation");
        game.Do(UIPartyInvitePopup.DestroyAllOpenPopups);
        string[] questions =
        [
            $$"""{"Cmd":"requestFriend","unm":"{{other}}"}""", $$"""{"Cmd":"summonInvite","summonerName":"{{other}}"}""",
            $$"""{"Cmd":"guildinvite","guildID":4,"owner":"{{other}}","gName":"{{other}}"}""",
        ];
        foreach (string asks in questions)
        {
            Tell(asks);
            Look("question");
            game.Do(() => UIConfirmation.instance?.ClickNo());
        }
        var neighbour = Entity.AllPlayers().First(static one => one.ID == 8);
        game.Do(() => Entity.mainPlayer!.target = neighbour);
        Look("target");
        game.Do(static () => UIChat.Instance!.inputText.Activate());
        FakeDevices.Type("/w ");
        Look("suggestions");
        game.Do(static () => UIChat.Instance!.inputText.Deactivate());
        game.Do(() => HUDCanvas.SpawnContextMenu(HUDCanvas.ContextMenuTypes.TargetPlayer, neighbour.Name));
        Look("menu");
        game.Do(PopupMenu.Close);
        game.Do(static () => UIMiniMenu.OpenYourHeroStat());
        Look("own sheet");
        game.Do(static () => GameWindows.Find<UICharacterCanvas>()!.ToggleTitles());
        Look("titles");
        game.Do(() => UICharacterCanvas.InspectOtherPlayer(neighbour));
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
        game.Do(() => UIReportPlayerPopup.OpenReportPanel(neighbour.Name));
        Look("report");
        game.Do(() => ItemPreviewNew.Open(Entity.myPlayerData.playerInventory.First()));
        game.Frames(20);
        game.Do(() => ItemPreviewNew.current!.sponsors.sponsorsButton.Clicked.Raise());
        Look("sponsors");
        game.Do(static () => UIWindowManager.instance!.ShowOptions());
        Look("options");
    }
}
