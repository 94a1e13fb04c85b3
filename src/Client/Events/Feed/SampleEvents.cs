namespace Everglow.Events;

/// <summary>
/// Events for staff who want to see how the ribbon and the window look: one is over, one has not begun, and one is for nobody.
/// </summary>
static class SampleEvents
{
    public static EventEntry[] At(DateTime now) =>
    [
        new()
        {
            Id = "sample-maintenance", Title = "Server Maintenance", StartUtc = now.AddDays(-9), EndUtc = now.AddDays(-8),
            Body = "The realm goes offline Tuesday at 10 AM server time for about an hour.",
            Action = EventAction.Link, ActionValue = Main.AccountService,
        },
        new()
        {
            Id = "sample-halloween", Title = "Halloween Event", StartUtc = now.AddDays(-3), EndUtc = now.AddDays(10),
            Body = "Hunt pumpkin-headed monsters in Kessford for spooky new rewards!",
            Action = EventAction.JoinMap, ActionValue = "kessford", ButtonText = "Go to Kessford",
        },
        new()
        {
            Id = "sample-double-xp", Title = "Double XP Weekend", StartUtc = now.AddHours(-2), EndUtc = now.AddDays(2),
            Body = "Every monster gives double experience until Monday.", Action = EventAction.Shop,
        },
        new() { Id = "sample-future", Title = "Winter Festival", Body = "Scheduled - hidden until it starts.", StartUtc = now.AddDays(30) },
        new()
        {
            Id = "sample-veteran", Title = "Veteran Challenge", StartUtc = now.AddHours(-1), MinLevel = 999,
            Body = "Level 999 only - hidden from everyone below it.",
        },
    ];
}
