/*
 * Feeds text to EventsService.Parse and checks the entries that come out together with the
 * warnings written to the log. A bad part should cost as little as possible: a button, one event,
 * or at worst the whole feed, but not an exception. The last test goes the other way and writes
 * entries back as text. Since warnings come through the static log, each test listens from its
 * constructor until Dispose.
 */
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Events;

namespace Everglow.Client.Tests.Events;

/// <summary>What the client makes of an operator's feed.</summary>
public sealed class EventFeedTests : IDisposable
{
    readonly List<string> warnings = [];
    readonly Action<LogLine> hear;

    public EventFeedTests()
    {
        hear = line => warnings.Add(line.Text);
        Log.Written.Add(hear);
    }

    public void Dispose() => Log.Written.Remove(hear);

    /// <summary>
    /// Pastes raw JSON members behind a valid title and date. Exactly one event must come out, so a
    /// member that made the parser drop the event fails here already.
    /// </summary>
    static EventEntry One(string members) => Assert.Single(EventsService.Parse($$"""[{"title":"Fair","date":"2026-10-01",{{members}}}]"""));

    /// <summary>
    /// The first feed has no id, so one is made from start time and headline, and the size tag is
    /// gone. In the second, 17:00 at +02:00 becomes 15:00 UTC, and the line break in the id becomes
    /// a space. The third is a whole feed wrapped in a JSON string.
    /// </summary>
    [Theory]
    [InlineData("""[{"message":"<size=90>Tea.","date":"2026-10-01T15:00:00"}]""", "Tea.", "2026-10-01T15:00:00.0000000Z|Tea.")]
    [InlineData("""{"events":[{"id":" a\nb ","title":" Tea ","startUtc":"2026-10-01T17:00:00+02:00"}]}""", "Tea", "a b")]
    [InlineData("""  "[{\"title\":\"Tea\",\"body\":null,\"posted\":\"2026-10-01 15:00\"}]" """, "Tea", "2026-10-01T15:00:00.0000000Z|Tea")]
    public void Older_and_wrapped_feeds_are_read_and_times_without_a_zone_are_UTC(string feed, string headline, string id)
    {
        var entry = Assert.Single(EventsService.Parse(feed));
        Assert.Equal((headline, id, new DateTime(2026, 10, 1, 15, 0, 0, DateTimeKind.Utc)), (entry.Headline, entry.Id, entry.StartUtc));
        Assert.Empty(warnings);
    }

    /// <summary>
    /// A map needs a name that is not blank. A shop may go without a number, but a given one must
    /// be plain digits above zero, so +12 and 0 fail. A link must be a complete web address. The
    /// event itself survives in every row.
    /// </summary>
    [Theory]
    [InlineData("map", "town-2", EventAction.JoinMap)]
    [InlineData("map", " ", EventAction.None)]
    [InlineData("Shop", "12", EventAction.Shop)]
    [InlineData("shop", "", EventAction.Shop)]
    [InlineData("shop", "+12", EventAction.None)]
    [InlineData("shop", "0", EventAction.None)]
    [InlineData("link", "https://example.com/news", EventAction.Link)]
    [InlineData("link", "file:///etc/passwd", EventAction.None)]
    [InlineData("link", "/news", EventAction.None)]
    [InlineData("dance", "now", EventAction.None)]
    public void A_button_that_leads_nowhere_costs_only_the_button(string action, string value, EventAction expected) =>
        Assert.Equal(expected, One($"""
            "action":"{action}","actionValue":"{value}"
            """).Action);

    [Fact]
    public void A_wrong_event_is_left_out_and_named_by_its_place()
    {
        // Places count from one and include the bare 7, which is dropped without a warning but
        // still makes the next event number 3. A level of 12.5 falls back to 0 and the event
        // stays, while " 12 " is read as 12.
        var read = EventsService.Parse("""
            [{"title":"Fair","date":"2026-10-01","minLevel":12.5}, 7, {"title":"Fair","date":"soon"}, {"date":"2026-10-01"},
             {"title":"Fair","date":"2026-10-01","endUtc":"never"}, {"title":"Fair","date":"2026-10-01","imageUrl":"fair.png"}, {"title":"Tea","date":"2026-10-01","minLevel":" 12 "}]
            """);
        Assert.Equal([("Fair", 0), ("Tea", 12)], read.Select(static it => (it.Title, it.MinLevel)));
        Assert.Equal(
        [
            "[Events] skipping event 3: start time 'soon' is not a date (use e.g. 2026-10-01T15:00:00Z).",
            "[Events] skipping event 4: has no title and no body.",
            "[Events] skipping event 5: end time 'never' is not a date.",
            "[Events] skipping event 6: imageUrl 'fair.png' is not an http(s) address.",
        ], warnings);
    }

    [Theory]
    [InlineData("<", "")]
    [InlineData("<b", ">")]
    [InlineData(">", "<")]
    public void An_endless_text_is_cut_in_no_time(string opening, string closing)
    {
        // Unclosed, nested and reversed brackets by the million. A reader that searched from each
        // bracket to the end would need something like a million times a million steps.
        string endless = string.Concat(Enumerable.Repeat(opening, 1_000_000)) + string.Concat(Enumerable.Repeat(closing, 1_000_000));
        double before = ProcessorTime.Now;
        var entry = One($"""
            "title":"{endless}","body":"{endless}Tea"
            """);
        // Title, body and the id made from them are measured together, so none of the three may
        // carry the endless text along.
        Assert.InRange(entry.Title.Length + entry.Body.Length + entry.Id.Length, 1, 2 * EventsService.MaxKeyCharacters);
        Assert.InRange(ProcessorTime.Now - before, 0, 20);
    }

    [Theory]
    [InlineData("", 0)]
    [InlineData("[]", 0)]
    [InlineData("""{"news":[]}""", 1)]
    [InlineData("<html>", 1)]
    public void A_feed_without_events_is_empty(string feed, int complaints)
    {
        Assert.Empty(EventsService.Parse(feed));
        // Nothing at all and an empty list are normal and pass in silence; an object without
        // events and text that is not JSON earn one warning each.
        Assert.Equal(complaints, warnings.Count);
    }

    [Fact]
    public void Events_are_written_as_they_are_read()
    {
        // The line breaks belong only to this source text and are removed, because the written
        // form has none.
        string feed = """
            {"events":[{"id":"fair","title":"Fair","body":"","startUtc":"2026-10-01T15:00:00Z","endUtc":"2026-10-02T15:00:00Z","imageUrl":"https://example.com/a.png",
            "minLevel":3,"action":"map","actionValue":"town-2","buttonText":"Go"},{"id":"tea","title":"","body":"Tea","startUtc":"2026-10-01T15:00:00Z","action":"shop"}]}
            """.ReplaceLineEndings("");
        var events = EventsService.Parse(feed);
        // Compared letter for letter, which fixes the order of members and what is left out: the
        // second event has no end, picture, level, value or button text, yet its empty title is
        // written.
        Assert.Equal(feed, EventsService.ToKeyValue(events));
        // The measure may be larger than the real length but not smaller.
        Assert.InRange(EventsService.MeasureCharacters(events), feed.Length, EventsService.MaxKeyCharacters);
    }
}
