/*
 * Puts a substitute for the operator's services into the static EventsService and checks what is
 * asked of it, which entries result and what is logged. The substitute's methods finish without
 * waiting, so tests can check right after a refresh without running frames. Service, entries, log
 * listener and pretended platform are all shared by the whole process, which is why Dispose puts
 * each of them back.
 */
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using Everglow.Events;

namespace Everglow.Client.Tests.Events;

/// <summary>The operator's services, which may refuse, and may send messages.</summary>
public sealed class CloudTests : IDisposable
{
    sealed class Cloud : ICloudServices
    {
        public readonly List<string> Asked = [];
        /// <summary>
        /// When not empty, Start fails with this text.
        /// </summary>
        public string Trouble = "";

        public bool IsReady { get; private set; }
        public bool IsSignedIn { get; private set; }
        public AnalyticsConsent Consent { get; set; }
        public Signal<int> Pushed { get; } = new();

        public async Task Start(string environment)
        {
            // Noted before the failure, so an attempt that fails is on the list too. The exception
            // ends up in the returned task, and IsReady stays false.
            Asked.Add("start " + environment);
            if (Trouble != "") throw new IOException(Trouble);
            IsReady = true;
        }

        public async Task SignInAnonymously()
        {
            Asked.Add("sign in");
            IsSignedIn = true;
        }

        public async Task<string> ReadKey(string key)
        {
            Asked.Add("read " + key);
            return """[{"title":"Fair","date":"2026-10-01"}]""";
        }

        /// <summary>
        /// Not async, so the exception meets the caller at once instead of waiting in a task.
        /// </summary>
        public void Record(string name, IEnumerable<(string Key, string Value)> values) => throw new IOException("full");
        public async Task<string> RegisterForPush() => "secret-address";
    }

    readonly Host host = new(HostOptions.Headless);
    /// <summary>
    /// Read while the fields are set up, before the constructor puts the substitute in its place.
    /// </summary>
    readonly ICloudServices usual = EventsService.Cloud;
    readonly Cloud cloud = new();
    readonly List<string> warnings = [];
    /// <summary>
    /// Kept because the same delegate is needed to stop listening; a lambda written a second time
    /// would be a different one.
    /// </summary>
    readonly Action<LogLine> hear;

    public CloudTests()
    {
        EventsService.Cloud = cloud;
        EventsService.ReplaceEntries([]);
        Log.Written.Add(hear = line => warnings.Add(line.Text));
        host.RunFrame(0.02f);
    }

    public void Dispose()
    {
        Log.Written.Remove(hear);
        EventsService.Cloud = usual;
        EventsService.ReplaceEntries([]);
        // Undone here rather than in the phone test, so that it happens even if that test fails.
        Platform.Pretend(null);
    }

    [Theory]
    [InlineData(AnalyticsConsent.Unspecified, AnalyticsConsent.Granted)]
    [InlineData(AnalyticsConsent.Denied, AnalyticsConsent.Denied)]
    public void Services_start_once_and_respect_a_refusal(AnalyticsConsent before, AnalyticsConsent after)
    {
        cloud.Consent = before;
        EventsService.Refresh(true);
        EventsService.Refresh(true);
        // Two refreshes read twice but start and sign in once. The single entry below shows that a
        // second read replaces the first.
        Assert.Equal(["start production", "sign in", "read events", "read events"], cloud.Asked);
        var fair = Assert.Single(EventsService.Entries);
        Assert.Equal(("Fair", after), (fair.Title, cloud.Consent));
        // The substitute refuses to record; the caller gets a warning in the log and no exception.
        EventsAnalytics.RecordButtonClicked(fair);
        Assert.Equal("[Events] could not record eventsWindowButtonClicked: full", Assert.Single(warnings));
    }

    [Fact]
    public void Services_that_do_not_start_are_tried_again_and_change_nothing()
    {
        EventsService.ReplaceEntries(EventsService.Parse("""[{"title":"Tea","date":"2026-10-01"}]"""));
        cloud.Trouble = "closed";
        EventsService.Refresh(true);
        // A failed start leaves the earlier entry alone and costs one warning.
        Assert.Equal(("Tea", "[Events] fetch failed: closed"), (Assert.Single(EventsService.Entries).Title, Assert.Single(warnings)));
        cloud.Trouble = "";
        // The failed start was not taken as done, so this refresh starts again, and its feed
        // replaces the old entry.
        EventsService.Refresh(true);
        Assert.Equal("Fair", Assert.Single(EventsService.Entries).Title);
    }

    [Fact]
    public void A_message_to_a_developers_phone_reads_the_events_and_its_address_stays_secret()
    {
        Platform.Pretend("android");
        EventsService.Refresh(true);
        // Forgets the start and the first read, so what remains was caused by the message.
        cloud.Asked.Clear();
        cloud.Pushed.Raise(3);
        Assert.Equal(["read events"], cloud.Asked);
        Assert.Equal("secret-address", EventsPush.DeviceToken);
        // The whole log is compared, so a line that gave away the address would fail the test. The
        // 3 is the number raised above.
        Assert.Equal(["[Push] DEV BUILD registered.", "[Push] notification received while running (3 fields) - refreshing events."],
            warnings);
    }
}
