/*
 * Runs the whole game on a feed kept in a temporary file and checks what ribbon and event window
 * show as the file, the clock, the player's level and the seen marks change. The constructor
 * writes five events, enters the game and waits for the first read. From then on a test rewrites
 * the file, asks for a refresh, and compares the texts on screen. Opening the window marks its
 * events as seen, which turns the ribbon into a bell, so the order of opening and checking
 * matters.
 */
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Events;
using Everglow.Input;
using Everglow.Ui;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Events;

/// <summary>Ribbon and window, while the operator changes the feed.</summary>
public sealed class EventWindowTests : OnBareServer
{
    readonly string feed = Path.GetTempFileName();

    public EventWindowTests()
    {
        // Set and filled before entering, so the game's first read already finds these events.
        Main.EventsFeed = feed;
        // Of these only fair and tea can be seen at first: veterans needs level 4, snow starts in
        // seven hours and sale ended eight hours ago.
        Write(Event("fair", -2, 5), Event("tea", -3), Event("veterans", -1, level: 4), Event("snow", 7), Event("sale", -9, -8));
        game.Enter();
        game.Until(static () => EventsService.Entries.Count > 0, "the feed");
    }

    /// <summary>
    /// Replaces the whole file; without arguments it writes an empty list, which is not the same as
    /// a missing file.
    /// </summary>
    void Write(params JObject[] events) => File.WriteAllText(feed, new JArray(events).ToString());

    /// <summary>
    /// Times are hours from now, negative for the past. Without an end the member is written as
    /// null, and the title serves as id too.
    /// </summary>
    static JObject Event(string title, int from, int? until = null, int level = 0, string action = "", string value = "")
    {
        static string Time(int hours) => DateTime.UtcNow.AddHours(hours).ToString("yyyy-MM-ddTHH:mm:ssZ");
        return new()
        {
            ["id"] = title, ["title"] = title, ["startUtc"] = Time(from), ["endUtc"] = until is { } end ? Time(end) : null,
            ["minLevel"] = level, ["action"] = action, ["actionValue"] = value,
        };
    }

    void Refresh()
    {
        bool isDone = false;
        // Listens before asking, so a change that comes at once is not missed. It waits for that
        // change, so this helper suits only feeds that can be read.
        using var changed = new Heard(() => isDone = true);
        game.Do(static () => EventsService.Refresh(true));
        game.Until(() => isDone, "the new feed");
        game.Frames(2);
    }

    sealed class Heard : IDisposable
    {
        readonly Action hear;
        public Heard(Action hear) => EventsService.Changed.Add(this.hear = hear);
        /// <summary>
        /// Stops listening at the end of the using block, also when the wait fails.
        /// </summary>
        public void Dispose() => EventsService.Changed.Remove(hear);
    }

    static UIEventsBanner Banner => Scenes.First<UIEventsBanner>()!;
    /// <summary>
    /// What the player would see: the headline, or the bell when only that is shown, or nothing.
    /// </summary>
    static string Ribbon => Banner.banner.IsActive ? Banner.bannerLabel.Text : Banner.bell.IsActive ? "(bell)" : "";
    /// <summary>
    /// Needs an open window. The cards come in the order in which they are shown.
    /// </summary>
    static UIEventsRow[] Cards =>
        [.. GameWindows.Find<UIEventsWindow>()!.scrollRect.Content!.Children.Select(static card => card.Object.Get<UIEventsRow>()!)];
    static IEnumerable<string> Titles => Cards.Select(static card => card.titleLabel.Text);

    void Open()
    {
        game.Do(static () => Banner.Open());
        game.Frames(3);
    }

    void Press(string title) => game.Do(() => Cards.First(card => card.titleLabel.Text == title).actionButton.Click());

    [Fact]
    public void Events_come_and_go_by_the_clock_and_with_the_level_without_a_new_feed()
    {
        Assert.Equal("fair", Ribbon);
        Open();
        Assert.Equal(["fair", "tea"], Titles);
        // Both events have now been seen, so no headline is left to announce.
        Assert.Equal("(bell)", Ribbon);

        TellAndWait("""{"Cmd":"LevelUp","unm":"Rowan","Level":4,"HPMax":300}""");
        // The newest start comes first: one, two and three hours ago. The new card has not been
        // seen, so it also takes the ribbon.
        Assert.Equal(["veterans", "fair", "tea"], Titles);
        Assert.Equal("veterans", Ribbon);

        // Changes the entry in memory and leaves the file alone, so only the clock can remove the
        // card.
        EventsService.Entries.First(static it => it.Id == "fair").EndUtc = DateTime.UtcNow;
        game.Frames(31 * 50);
        Assert.Equal(["veterans", "tea"], Titles);
    }

    [Fact]
    public void Only_a_headline_without_end_is_cut_off()
    {
        foreach (var (title, isWhole) in new[] { ("Double XP Weekend", true), (string.Join(' ', Enumerable.Repeat("Double", 20)), false) })
        {
            Write(Event(title, -1));
            Refresh();
            // A label counts as whole when its width, with 1 allowed for rounding, exceeds the
            // width its text would like. The second title has 139 characters and cannot fit.
            Assert.Equal((title, isWhole), (Ribbon, Banner.bannerLabel.Rect.Size.X + 1 > Banner.bannerLabel.PreferredWidth));
            Assert.InRange(((UiRect)Banner.banner.Transform).Size.X, 100, ((UiRect)Banner.Transform).Size.X);
        }
        game.Do(static () => Banner.ShowInHud = false);
        Assert.Equal("", Ribbon);
    }

    [Fact]
    public void An_empty_feed_empties_the_window_and_a_missing_one_changes_nothing()
    {
        Open();
        File.Delete(feed);
        // Asked for directly, since no change is announced when the file is missing and the helper
        // would wait in vain.
        game.Do(static () => EventsService.Refresh(true));
        game.Frames(20);
        Assert.Equal(["fair", "tea"], Titles);

        Write();
        Refresh();
        Assert.Equal((0, true, ""), (Cards.Length, GameWindows.Find<UIEventsWindow>()!.emptyLabel.IsActive, Ribbon));

        // What was read stays read.
        Write(Event("tea", -3));
        // The event left the feed and came back, but its mark was kept, so it is not announced
        // again until the marks are reset.
        Refresh();
        Assert.Equal("(bell)", Ribbon);
        game.Do(EventsService.ResetSeen);
        Assert.Equal("tea", Ribbon);
    }

    [Fact]
    public void Marks_of_seen_events_take_little_room_however_many_there_are()
    {
        string endless = new('y', 5000);
        // The number in front keeps the thousand ids different. Together they hold over five
        // million characters, so whole ids could not fit into the 100,000 allowed below.
        Write([.. Enumerable.Range(0, 1000).Select(i => Event(i + endless, -1))]);
        Refresh();
        Open();
        Assert.Equal("(bell)", Ribbon);
        Assert.InRange(ServerStore.GetText("Events_SeenIds").Length, 1, 100_000);
    }

    [Fact]
    public void A_card_leads_to_a_map_a_shop_or_a_page()
    {
        // The player is in the first copy of this map, so the first two cards lead to where he
        // already is and only the third leads away.
        Write(Event("here", -1, action: "map", value: "Tallowby"), Event("copy", -2, action: "map", value: "tallowby-1"),
            Event("other copy", -3, action: "map", value: "tallowby-2"),
            Event("shop", -4, action: "shop", value: "7"), Event("page", -5, action: "link", value: "https://example.com/"));
        Refresh();
        Open();
        var log = new List<string>();
        void Note(LogLine line) => log.Add(line.Text);
        Log.Written.Add(Note);
        Press("here");
        // Listens for this one press only, so the single line expected is its own.
        Log.Written.Remove(Note);
        Assert.Contains("eventsWindowButtonClicked", Assert.Single(log));
        Press("copy");
        game.Frames(2);
        Assert.Contains("You are already in Tallowby.", ChatLines.All.ElementAt(^2));
        Assert.Contains("You are already in tallowby-1.", ChatLines.All.Last());
        Press("page");
        // The window stays open after a page and after a map that needs no journey; the shop
        // closes it, which is why it is opened again.
        Assert.NotNull(GameWindows.Find<UIEventsWindow>());

        Press("shop");
        game.Until(() => server.HasHeard("loadShop"), "the shop");
        Assert.Null(GameWindows.Find<UIEventsWindow>());
        Open();
        Press("other copy");
        game.Until(() => server.HasHeard("tfer"), "the way");
        // The name with its number is sent as two words, the map and the copy.
        Assert.Equal(["Rowan", "tallowby", "2"], server.Heard.Last(static it => it.Cmd == "tfer").Words[..3]);
    }

    [Theory]
    [InlineData("right", 1)]
    [InlineData("down", 0)]
    public void A_controller_leads_into_a_window_that_the_mouse_has_opened(string way, int index)
    {
        Open();
        FakeDevices.Press("<Gamepad>/dpad/" + way);
        game.Frames(2);
        Assert.Equal((index, true), (GameWindows.Find<UIEventsWindow>()!.gamepadNav.CurrentIndex, GameInput.Instance!.IsUIMapActive));
        // The controller moves inside the window although it was not what opened it, and this does
        // not count as an open controller menu.
        Assert.False(UIGamepadNav.AnyNavOpen);

        // Further down there is only more of a long text.
        var card = Cards[index];
        game.Do(() => card.bodyLabel.Text = string.Join('\n', Enumerable.Repeat("Bring a chair.", 90)));
        // Released first, because in the second row the same button is still down and would not
        // count as a new press.
        FakeDevices.Release("<Gamepad>/dpad/" + way);
        game.Frames(3);
        float top = card.bodyScroll.Position.Y;
        FakeDevices.Press("<Gamepad>/dpad/down");
        game.Frames(5);
        // A smaller Y means further down the text.
        Assert.True(card.bodyScroll.Position.Y < top);
    }
}
