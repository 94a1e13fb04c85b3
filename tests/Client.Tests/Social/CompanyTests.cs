using Everglow.Client.Tests.Ui;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Client.Tests.Social;

/// <summary>What the server says about friends, party and guild, and what the player sees of it.</summary>
public sealed class CompanyTests : IDisposable
{
    readonly ChatRoom room = new();

    public void Dispose() => room.Dispose();

    SceneObject Make(string template)
    {
        var made = Library.Load<Template>(template)!.Instantiate(UIChat.Instance!.Transform.Parent!);
        room.Frames();
        return made;
    }

    static void Found(string leader, params string[] names) =>
        new ResponsePartyData
        {
            owner = leader,
            members = [.. names.Append("rowan").Select(name => new PartyMemberData { name = name })],
        }.Execute();

    static string Texts(SceneObject it)
    {
        var labels = new List<TextLabel>();
        it.GetAllBelow(labels);
        return string.Join(" ", labels.Select(static label => label.Text).Where(static text => text != ""));
    }

    [Fact]
    public void The_party_shows_who_is_near_and_how_they_are()
    {
        var frame = Make("UI/Hud/PartyFrame");
        var wren = new Player(new() { uid = 8, Name = "wren", intState = 1, intHPMax = 100, intHP = 80, intRPMax = 60, intRP = 45 });
        Found("wren", "wren", "far away");
        room.Frames();
        Assert.Equal("wren 80 45 far away", Texts(frame));
        Assert.True(frame.FindDeep("Helmet")!.IsActive);
        wren.HP = -5;
        room.Frames();
        Assert.Equal((0, "wren 0 45 far away"), (frame.FindDeep("Health")!.Transform.Scale.X, Texts(frame)));
        wren.HP = 100;
        room.Frames();
        Assert.Equal((1, "wren 100 45 far away"), (frame.FindDeep("Health")!.Transform.Scale.X, Texts(frame)));
        new ResponsePartyPromote { Owner = "rowan" }.Execute();
        Assert.True(Party.CanInvite);
        Assert.False(frame.FindDeep("Helmet")!.IsActive);
        new ResponsePartyRemove { unm = "far away" }.Execute();
        room.Frames();
        Assert.Equal("wren 100 45", Texts(frame));
    }

    [Theory]
    [InlineData("k", "warning: You have been kicked from the party.")]
    [InlineData("l", "warning: You have left the party.")]
    public void Who_leaves_a_party_reads_why(string how, string told)
    {
        Found("wren", "wren");
        Assert.Equal((true, false), (Party.InParty, Party.CanInvite));
        new ResponsePartyRemove { unm = "rowan", typ = how }.Execute();
        Assert.Equal((told, false, true), (room.Told(), Party.InParty, Party.CanInvite));
    }

    [Fact]
    public void A_party_closes_all_invitations()
    {
        var above = new SceneObject("GameAssets").Transform;
        foreach (string name in new[] { "StateManager", "Game", "WindowList" }) above = new SceneObject(name, above).Transform;
        new ResponsePartyInvite { leaderName = "wren", ownerID = 8 }.Execute();
        new ResponsePartyInvite { leaderName = "odo", ownerID = 9 }.Execute();
        new ResponsePartyInvite { leaderName = "odo", ownerID = 9 }.Execute();
        room.Frames();
        Assert.Equal(2, above.Children.Count);
        Found("wren", "wren");
        room.Frames();
        Assert.Empty(above.Children);
    }

    [Fact]
    public void Friends_who_are_online_come_first()
    {
        FriendsList.Init([new() { ID = 1, Name = "Ash", Server = "Offline" }, new() { ID = 2, Name = "wren", Server = "Lamplight" },
            new() { ID = 3, Name = "Bea", Server = "Elsewhere" }]);
        var window = Make("UI/FriendListUI");
        var list = window.Get<FriendListUI>()!;
        list.Setup(FriendListUI.Mode.Friends, null);
        string Rows() => string.Join(" ",
            Enumerable.Range(0, list.list.Count).Select(i => list.list.RowOf(i)!.FindDeep("PlayerName")!.Get<TextLabel>()!.Text));
        Assert.Equal(("3 Friends", "Bea wren Ash"), (list.quantityText.Text, Rows()));
        new FriendUpdate { ID = 1, status = "Lamplight" }.Execute();
        new ResponseFriendDelete { ID = 3 }.Execute();
        new ResponseFriendAdd { friend = new() { ID = 2, Name = "again" } }.Execute();
        room.Frames();
        Assert.Equal(("2 Friends", "Ash wren"), (list.quantityText.Text, Rows()));
    }

    [Fact]
    public void The_guilds_board_follows_the_rules_of_the_chat()
    {
        new ResponseNewGuild { guild = new() { Name = "The shit", MOTD = "more on lamps.gg" } }.Execute();
        new ResponseGuildAddMember { player = new() { ID = 7, Rank = Guild.Officer, userName = "rowan" } }.Execute();
        var board = Make("UI/YourHero").GetBelow<UIGuildMOTD>(true)!;
        board.Object.IsActive = true;
        room.Frames();
        Assert.Equal(("The ", "", ""), (board.guildName.Text[..4], board.guildMOTD.Text, board.guildMOTDInput.Text));
        Assert.DoesNotContain("shit", board.guildName.Text);
        room.Told();
        board.UpdateBtnClick();
        board.guildMOTDInput.Text = "the password is lamp";
        board.UpdateBtnClick();
        Assert.Equal("warning: Never share your password. That message was not sent.", room.Told());
        board.guildMOTDInput.Text = "Soup at eight";
        board.UpdateBtnClick();
        Assert.Equal("gmotd [Soup at eight]", room.Told());

        board.guildMOTDInput.Text = "Soup at n";
        board.Object.IsActive = false;
        board.Object.IsActive = true;
        Assert.Equal("Soup at n", board.guildMOTDInput.Text);
    }

    [Theory]
    [InlineData(3, 0, "gp [8]", "", "gk [8]")]
    [InlineData(2, 1, "gp [8]", "gd [8]", "gk [8]")]
    [InlineData(2, 2, "", "gd [8]", "gk [8]")]
    [InlineData(2, 3, "", "", "")]
    [InlineData(1, 0, "", "", "")]
    public void Officers_manage_the_members_below_them(int own, int target, string promotes, string demotes, string kicks)
    {
        new ResponseNewGuild { guild = new() { Name = "The Lamp" } }.Execute();
        foreach (var (id, rank) in new[] { (7, own), (8, target) })
            new ResponseGuildAddMember { player = new() { ID = id, Rank = rank, userName = "m" + id } }.Execute();
        Overlays.Make();
        var row = Make("UI/Parts/GuildRow").Get<UIGuildListItem>()!;
        row.Show(Guild.Mine!.getPlayer(8)!);
        Assert.Equal((promotes != "", demotes != "", kicks != ""), (row.PromoteBtn.IsActive, row.DemoteBtn.IsActive, row.KickBtn.IsActive));
        row.PromoteClick();
        Assert.Equal(promotes, room.Told());
        row.DemoteClick();
        Assert.Equal(demotes, room.Told());
        Assert.Equal((kicks == "" ? null : "Remove m8 from The Lamp?", kicks), Kick());
        row.Show(Guild.Mine.getPlayer(7)!);
        Assert.Equal(("Leave The Lamp? Only an invitation brings you back.", "gk [7]"), Kick());
        new ResponseGuildRemove { UserID = 7 }.Execute();
        new ResponseGuildRemove { UserID = 8 }.Execute();
        Assert.Equal([7], Guild.Mine.Users.Keys);
        Assert.Equal(("You are the last member of The Lamp. If you leave, it is dissolved for good.", "gk [7]"), Kick());

        (string?, string) Kick()
        {
            row.KickClick();
            string? question = UIConfirmation.instance?.textMessage.Text;
            Assert.Equal("", room.Told());
            UIConfirmation.instance?.ClickYes();
            room.Frames();
            return (question, room.Told());
        }
    }
}
