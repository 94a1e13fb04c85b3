using Everglow.Core;
using Everglow.Editing;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Events;
using Everglow.Scripts;
using Everglow.Settings;
using Everglow.SignIn;
using Everglow.Start;

namespace Everglow.Client.Tests.Core;

/// <summary>What belongs to one server, and what others would like to have of it.</summary>
public sealed class ServerStoreTests : IDisposable
{
    const string Home = "https://play.example.org/game/";

    public void Dispose()
    {
        (ServerStore.OwnWorld, ServerStore.OwnWorldStays) = (null, true);
        Launch.PointAt("", "");
    }

    [Theory]
    [InlineData("HTTPS://Play.Example.ORG:443/game", true)]
    [InlineData("https://me@play.example.org/other/../game/", true)]
    [InlineData("http://play.example.org/game/", false)]
    [InlineData("http://play.example.org:443/game/", false)]
    [InlineData("https://play.example.org:8443/game/", false)]
    [InlineData("https://play.example.org/Game/", false)]
    [InlineData("https://play.example.org/game/mine/", false)]
    [InlineData("https://play.example.org/game/?to=", false)]
    [InlineData("https://play.example.org./game/", false)]
    [InlineData("https://play.example.org@lamps.example/game/", false)]
    [InlineData("https://play.ex\u0430mple.org/game/", false)]
    [InlineData("own world", false)]
    public void Only_the_same_server_gets_what_belongs_to_it(string address, bool isSame)
    {
        Launch.PointAt(Home, "");
        UILogin.Remember("Rowan", "lantern");
        ServerStore.KeepGuestKey("Pippa", "soup");
        (StaffWeb.Name, _) = ("Marla", StaffWeb.KeepKey("a key"));
        Launch.PointAt(address, "");
        Assert.Equal((isSame ? "lantern" : "", isSame ? "soup" : "", isSame, isSame ? "Marla" : ""),
            (ServerStore.GetSecret("login_pass"), ServerStore.GuestKey("Pippa"), StaffWeb.HasLogin, StaffWeb.Name));
        UILogin.Remember("", "");
        Launch.PointAt(Home, "");
        Assert.Equal(isSame ? "" : "Rowan", ServerStore.GetText("login_user"));
    }

    [Fact]
    public void What_maps_have_named_leaves_room_for_the_rest()
    {
        Launch.PointAt(Home, "");
        ServerStore.SetText("TimeTrial_Best_" + new string('w', 50_000), "3.5");
        for (int i = 0; i < 600; i++) ServerStore.SetText($"TimeTrial_Best_{i}", "3.5");
        ServerStore.SetText("Landing", "905 tallowby");
        Assert.Equal((500, "905 tallowby"), (Store.Count("TimeTrial_", ""), ServerStore.GetText("Landing")));
    }

    [Fact]
    public void The_world_inside_the_game_stays_the_same_one_at_another_port()
    {
        void Start(int port) => Launch.PointAt(ServerStore.OwnWorld = $"http://127.0.0.1:{port}/game/", "");
        Start(4000);
        UILogin.Remember("Rowan", "lantern");
        Start(5000);
        Assert.Equal("lantern", ServerStore.GetSecret("login_pass"));
        Launch.PointAt("http://127.0.0.1:4000/game/", "");          // somebody else has that port now
        Assert.Equal("", ServerStore.GetSecret("login_pass"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_world_that_is_forgotten_leaves_alone_what_is_remembered_of_the_one_that_stays(bool stays)
    {
        Launch.PointAt(ServerStore.OwnWorld = "http://127.0.0.1:4000/game/", "");
        UILogin.Remember("Rowan", "lantern");
        ServerStore.OwnWorldStays = null;                           // it still loads
        UILogin.Remember("Pippa", "soup");
        ServerStore.KeepGuestKey("Rowan", "another one's");
        TimeTrialManager.StartTrial("lane", 0, null);
        Assert.True(TimeTrialManager.StopTrial("lane", out _, out _));
        ServerStore.OwnWorldStays = stays;
        Assert.Equal(stays, Store.Has("TimeTrial_Best_lane@own world"));
        Assert.Equal(("Pippa", "soup"), (ServerStore.GetText("login_user"), ServerStore.GetSecret("login_pass")));
        Assert.Equal("", ServerStore.GuestKey("Rowan"));
        Assert.Equal(stays ? ("Pippa", "soup") : ("Rowan", "lantern"),
            (Store.GetText("login_user@own world"), Secrets.Current.Read("login_pass@own world")));
    }

    [Fact]
    public void Each_server_has_its_own_people_races_and_events()
    {
        Store.SetText("Ignore", "bob");                             // of an earlier game
        Store.SetText("TimeTrial_Best_lane", "12.5");
        void Start(string address)
        {
            Launch.PointAt(address, "");
            SettingsManager.Restart();
        }

        Start(Home);
        Assert.Equal((true, 12.5f), (SettingsManager.IsIgnoring("Bob"), TimeTrialManager.GetBestTime("lane")));
        EventsService.ReplaceEntries([new() { Id = "fair", StartUtc = DateTime.UtcNow }]);
        EventsService.MarkAllSeen();
        Start("https://lamps.example/game/");
        Assert.Equal((false, 0), (SettingsManager.IsIgnoring("Bob"), TimeTrialManager.GetBestTime("lane")));
        EventsService.ReplaceEntries([new() { Id = "market", StartUtc = DateTime.UtcNow }]);
        Start(Home);
        Assert.Equal((true, 12.5f), (SettingsManager.IsIgnoring("Bob"), TimeTrialManager.GetBestTime("lane")));
        EventsService.ReplaceEntries([new() { Id = "fair", StartUtc = DateTime.UtcNow }]);
        Assert.Null(EventsService.BannerEvent);
        EventsService.ReplaceEntries([]);
    }

    [Fact]
    public void What_earlier_games_have_stored_for_no_server_is_forgotten()
    {
        Store.SetText("login_user", "Rowan");
        foreach (string name in (string[])["login_pass", "guest_pass", "DPassword"]) Secrets.Current.Write(name, "lantern");
        ServerStore.ForgetOthers();
        Assert.False(Store.Has("login_user"));
        Assert.All(["login_pass", "guest_pass", "DPassword"], static name => Assert.True(string.IsNullOrEmpty(Secrets.Current.Read(name))));
    }
}
