/*
 * Checks the events' IDs, buttons and pictures. Run looks at all events together first, then at
 * each one's target, and puts at most one finding for the target and one for the picture into the
 * report.
 */
namespace Everglow.PracticeServer;

/// <summary>Checks that events have their pictures and lead somewhere.</summary>
sealed class EventCheck(Report report, Names names)
{
    const string File = "events.json";

    public void Run()
    {
        var data = names.Data;
        report.Unique(File, "ids", data.Events.Select(news => news.id));
        // The cast to a nullable type matches the events' action, which may be missing.
        report.Missing("buttons of events", Enum.GetValues<NewsAction>().Cast<NewsAction?>(), data.Events.Select(news => news.action));
        foreach (var news in data.Events)
        {
            string target = news.actionValue ?? "";
            // What actionValue must hold depends on the button. A shop may leave it empty, a link
            // needs an absolute address, and an event without a button passes.
            string? problem = news.action switch
            {
                NewsAction.Map when data.Find(target, "", "") == null => "there is no such map",
                NewsAction.Shop when target != "" && !(int.TryParse(target, out int shop) && data.Shops.ContainsKey(shop)) =>
                    "there is no such shop",
                NewsAction.Link when !Uri.TryCreate(target, UriKind.Absolute, out _) => "has no address",
                _ => null
            };
            if (problem != null) report.Bad(File, news.id, problem);
            if (news.image is { } image && !names.Client.HasPicture(image)) report.Bad(File, news.id, "there is no such picture");
        }
    }
}
