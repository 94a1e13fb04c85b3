namespace Everglow.Events;

/// <summary>Tells the operator which events players follow.</summary>
static class EventsAnalytics
{
    const string ButtonClickedEvent = "eventsWindowButtonClicked";

    /// <summary>Whoever has refused stays uncounted.</summary>
    public static void GrantConsentIfUnspecified() => Try("set analytics consent", static cloud =>
    {
        if (cloud.Consent == AnalyticsConsent.Unspecified) cloud.Consent = AnalyticsConsent.Granted;
    });

    public static void RecordButtonClicked(EventEntry entry) => Try("record " + ButtonClickedEvent, cloud =>
    {
        if (!cloud.IsReady) return;
        cloud.Record(ButtonClickedEvent,
        [
            ("eventId", entry.Id), ("eventTitle", entry.Title), ("eventAction", entry.Action.ToString()),
            ("eventActionValue", entry.ActionValue),
        ]);
    });

    /// <summary>Counting must never stop the player.</summary>
    static void Try(string what, Action<ICloudServices> act)
    {
        try { act(EventsService.Cloud); }
        catch (Exception error) { EventsService.Warn($"could not {what}: {error.Message}"); }
    }
}
