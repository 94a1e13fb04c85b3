/*
 * Tests the server's clock against four filters that must pass together: hours, day of the week,
 * day of the month and month. Fits works out the four answers and Holds joins them, both for
 * GetIfResult and for the Watch routine. With liveUpdate, Watch tests about once a second and
 * restarts the state only when the answer turns. OnFieldsRead first carries the single span of
 * older maps over into the list of windows.
 */
namespace Everglow.Scripts;

/// <summary>Holds at some hours, on some days or in some months, by the server's clock.</summary>
[ForArchives]
public sealed class If_Time : ActionScriptIf
{
    /// <summary>
    /// The bits follow DayOfWeek, where Sunday is 0, because IsAmong shifts by that number:
    /// Saturday is 1 &lt;&lt; 6 = 64.
    /// </summary>
    [Flags]
    public enum Days { None = 0, Sunday = 1, Monday = 2, Tuesday = 4, Wednesday = 8, Thursday = 16, Friday = 32, Saturday = 64 }

    [Flags]
    public enum MonthDays
    {
        None = 0, D1 = 1 << 0, D2 = 1 << 1, D3 = 1 << 2, D4 = 1 << 3, D5 = 1 << 4, D6 = 1 << 5, D7 = 1 << 6, D8 = 1 << 7,
        D9 = 1 << 8, D10 = 1 << 9, D11 = 1 << 10, D12 = 1 << 11, D13 = 1 << 12, D14 = 1 << 13, D15 = 1 << 14, D16 = 1 << 15, D17 = 1 << 16,
        D18 = 1 << 17, D19 = 1 << 18, D20 = 1 << 19, D21 = 1 << 20, D22 = 1 << 21, D23 = 1 << 22, D24 = 1 << 23, D25 = 1 << 24,
        D26 = 1 << 25, D27 = 1 << 26, D28 = 1 << 27, D29 = 1 << 28, D30 = 1 << 29, D31 = 1 << 30,
    }

    [Flags]
    public enum Months
    {
        None = 0, January = 1, February = 2, March = 4, April = 8, May = 16, June = 32, July = 64, August = 128, September = 256,
        October = 512, November = 1024, December = 2048,
    }

    /// <summary>Some hours of one day; they do not go past midnight.</summary>
    [ForArchives]
    public sealed class TimeWindow
    {
        public int startHour, startMinute, endHour = 24, endMinute;

        internal bool IsWholeDay => (startHour, startMinute, endHour, endMinute) == (0, 0, 24, 0);
        /// <summary>
        /// The start belongs to the window and the end does not: 08:00-12:00 holds at 08:00:00 but
        /// not at 12:00:00. An endHour of 24 is a full day, later than any time of day. A span from
        /// 22 to 6 needs two windows, 22-24 and 0-6.
        /// </summary>
        internal bool Holds(TimeSpan time) => time >= new TimeSpan(startHour, startMinute, 0) && time < new TimeSpan(endHour, endMinute, 0);
        public override string ToString() => $"{startHour:00}:{startMinute:00}-{endHour:00}:{endMinute:00}";
    }

    public List<TimeWindow> windows = [new()];
    /// <summary>Whether it holds outside of the hours instead.</summary>
    public bool invertHours;
    /// <summary>The only hours in older maps.</summary>
    public int startHour, startMinute, endHour = 24, endMinute;
    public bool windowsMigrated;
    /// <summary>Without any, all days and months are right.</summary>
    public Days daysOfWeek;
    public MonthDays daysOfMonth;
    public Months months;
    public bool debugMessages;
    /// <summary>Whether its state runs again when the time has come, or is over.</summary>
    public bool liveUpdate;

    protected internal override void OnFieldsRead()
    {
        var old = new TimeWindow { startHour = startHour, startMinute = startMinute, endHour = endHour, endMinute = endMinute };
        // Old hours that cover the whole day say nothing and leave the list alone. The mark set
        // next keeps a later reading from overwriting the windows with the old hours.
        if (!windowsMigrated && !old.IsWholeDay) windows = [old];
        windowsMigrated = true;
    }

    public override string CustomInspectorName()
    {
        var parts = new List<string>();
        // A single window over the whole day is no limit and stays out of the name, unless it is
        // inverted.
        if (windows is { Count: > 0 } && (invertHours || windows is not [{ IsWholeDay: true }]))
            parts.Add((invertHours ? "not " : "") + string.Join(", ", windows));
        if (daysOfWeek != 0) parts.Add($"{daysOfWeek}");
        if (daysOfMonth != 0) parts.Add($"{daysOfMonth}");
        if (months != 0) parts.Add($"{months}");
        return $"If Time ({(parts.Count > 0 ? string.Join(" AND ", parts) : " NONE SET! ")})";
    }

    protected override void OnEnabled()
    {
        if (liveUpdate) Run(Watch());
    }

    IEnumerator<Wait> Watch()
    {
        // The first test has nothing to compare with, so it is only remembered and restarts
        // nothing.
        for (bool? last = null; ;)
        {
            yield return Wait.Seconds(1);
            bool now = Holds(ServerTime.Now);
            if (last is { } before && before != now) RestartState();
            last = now;
        }
    }

    public override bool GetIfResult()
    {
        var now = ServerTime.Now;
        var fits = Fits(now);
        bool holds = Holds(now);
        if (debugMessages)
            Log.Info($"If Time result: {holds}. Time used: {now:yyyy-MM-dd HH:mm:ss (dddd)}.\nHour OK: {fits.Hour}, "
                + $"Day of week OK: {fits.DayOfWeek}, Day of month OK: {fits.DayOfMonth}, Month OK: {fits.Month}.");
        return holds;
    }

    internal bool Holds(DateTime now) => Fits(now) is (true, true, true, true);

    (bool Hour, bool DayOfWeek, bool DayOfMonth, bool Month) Fits(DateTime now)
    {
        // Without windows each hour counts as inside, so invertHours then makes the condition fail
        // at all times.
        bool isInside = windows is not { Count: > 0 };
        foreach (var window in windows ?? []) isInside |= window?.Holds(now.TimeOfDay) == true;
        return (isInside != invertHours, IsAmong((int)daysOfWeek, (int)now.DayOfWeek), IsAmong((int)daysOfMonth, now.Day - 1),
            IsAmong((int)months, now.Month - 1));
    }

    /// <summary>
    /// An empty mask allows everything. For Monday and Wednesday the mask is 2 + 8 = 10; Tuesday
    /// has position 2, and 10 &amp; 4 is 0, so it is refused.
    /// </summary>
    static bool IsAmong(int allowed, int position) => allowed == 0 || (allowed & 1 << position) != 0;
}
