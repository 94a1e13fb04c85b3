/*
 * Checks NotificationManager against a Phone that keeps scheduled requests in a dictionary instead
 * of showing them. Each test gets its own headless host and phone; the constructor points the
 * static NotificationManager.FindPlatform at that phone, and Dispose puts the earlier function
 * back so that later tests don't meet it. Start adds a manager and runs a few frames, after which
 * the tests raise host events or call the manager and read Phone.Set. The last two tests need no
 * manager, because they check ids and catalogs alone.
 */
using Everglow.Engine.Scene;
using Everglow.Events;

namespace Everglow.Client.Tests.Events;

/// <summary>A phone that is told when to remind the player.</summary>
public sealed class ReminderTests : IDisposable
{
    sealed class Phone : IMobileNotificationPlatform
    {
        /// <summary>
        /// Keyed by the request's id, so a second request with the same id replaces the first,
        /// which is what the catalog check below warns of.
        /// </summary>
        public readonly Dictionary<int, NotificationRequest> Set = [];
        public int Questions;

        public string Name => "Phone";
        public bool Initialize(NotificationChannelConfig channel) => true;
        /// <summary>
        /// Stays NotRequested even after RequestPermission, so this answer alone cannot stop a
        /// manager from asking again.
        /// </summary>
        public NotificationPermissionState PermissionState => NotificationPermissionState.NotRequested;
        public void RequestPermission() => Questions++;
        public void Schedule(NotificationRequest request) => Set[request.Id] = request;
        public void Cancel(int id) => Set.Remove(id);
        public void CancelAll() => Set.Clear();
        public NotificationLaunchData? GetLaunchData() => new(7, "next-day", "The lamp is lit", "Come back.");
    }

    readonly Host host = new(HostOptions.Headless);
    readonly Phone phone = new();
    /// <summary>
    /// Field initializers run before the constructor's body, so this still holds the function from
    /// before the swap.
    /// </summary>
    readonly Func<IMobileNotificationPlatform> usual = NotificationManager.FindPlatform;

    public ReminderTests() => NotificationManager.FindPlatform = () => phone;

    public void Dispose() => NotificationManager.FindPlatform = usual;

    NotificationManager Start()
    {
        var manager = new SceneObject("Platform").Add<NotificationManager>();
        for (int i = 0; i < 3; i++) host.RunFrame(0.02f);
        return manager;
    }

    [Fact]
    public void Reminders_are_set_while_the_player_is_away()
    {
        phone.Set[7] = default;                    // from an earlier run
        var manager = Start();
        Assert.Equal(("next-day", 7), (manager.LaunchPayload, manager.LaunchNotificationId));
        host.PauseChanged.Raise(false);
        Assert.Single(phone.Set);
        host.PauseChanged.Raise(true);
        // The entry under 7 has the default date and cannot be the maximum, so the range tests a
        // reminder that the pause has set, about a week ahead.
        Assert.InRange(phone.Set.Values.Max(static it => it.FireTime), DateTime.Now.AddDays(6), DateTime.Now.AddDays(8));
        Assert.All(phone.Set.Values.Skip(1), static it => Assert.NotEqual("", it.Body));
        host.PauseChanged.Raise(false);
        Assert.Single(phone.Set);
        host.Quit();
        Assert.InRange(phone.Set.Count, 3, 9);
    }

    [Fact]
    public void The_player_is_asked_only_once()
    {
        // The first manager must be gone before the second starts, or the second would be turned
        // away as a duplicate and prove nothing.
        Start().Object.DestroyNow();
        Start();
        Assert.Equal(1, phone.Questions);
    }

    [Fact]
    public void Single_reminders_are_set_by_their_id_and_by_one_manager_only()
    {
        var manager = Start();
        var second = Start();
        Assert.Same(manager, NotificationManager.instance);
        // While the first manager lives, a second one gets no launch data and refuses to schedule.
        Assert.Equal(("", false), (second.LaunchPayload, second.Schedule(new() { id = "tea" })));
        var first = manager.catalog!.notifications[0];
        Assert.Equal((true, false), (manager.ScheduleById(first.id), manager.ScheduleById("nobody")));
        Assert.Equal(first.id, Assert.Single(phone.Set.Values).Payload);
        Assert.False(manager.Schedule(new() { id = "off", enabled = false }));
        manager.CancelById(first.id);
        Assert.Empty(phone.Set);
        // A negative delay counts as none: three hours ago would lie outside the range of one
        // minute checked next.
        Assert.True(manager.Schedule(new() { id = "soon", title = "Tea", delayHours = -3 }));
        Assert.InRange(Assert.Single(phone.Set.Values).FireTime, DateTime.Now.AddMinutes(-1), DateTime.Now);
        manager.CancelAllNotifications();
        Assert.Empty(phone.Set);
    }

    /// <summary>
    /// The numbers must be the same in each run; a hash such as string.GetHashCode, which .NET
    /// seeds anew per process, would fail here.
    /// </summary>
    [Theory]
    [InlineData("a", 1678518572)]
    [InlineData("ab", 1294271946)]
    [InlineData("", 0)]
    public void Reminders_keep_their_numbers(string id, int number) => Assert.Equal(number, NotificationDefinition.StableIdFrom(id));

    [Fact]
    public void Reminders_that_would_replace_each_other_are_named()
    {
        NotificationDefinition One(string id, int number = 0) => new() { id = id, title = "Tea", explicitId = number };
        Assert.Null(new NotificationCatalog { notifications = [One("a"), One("b")] }.ValidateIds());
        // The number given to "b" is the one that "a" yields in the test above, which forces a
        // clash between two different ids.
        string problems = new NotificationCatalog { notifications = [One("a"), One("a"), One(""), One("b", 1678518572)] }.ValidateIds()!;
        // The first piece of the split is the heading, so it is dropped; the second "a" is
        // reported as a duplicate only, not as a clash of numbers too.
        Assert.Equal(
        [
            "duplicate id 'a'.", "'Tea' has a blank id and can never be scheduled.",
            "'b' and 'a' both resolve to notification id 1678518572 -- set an explicitId on one of them.",
        ], problems.Split("\n  ")[1..]);
    }
}
