using Everglow.Engine.Ui;

namespace Everglow.SignIn;

/// <summary>Three dropdown lists for a date.</summary>
public sealed class DateOfBirth : Component
{
    const int FirstYear = 1920;
    static readonly string[] months = ["Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"];

    [Required] public ComboBox YearDropdown = null!;
    [Required] public ComboBox MonthDropdown = null!;
    [Required] public ComboBox DayDropdown = null!;

    // Only once, so that the date is kept when the player turns the pages.
    protected override void OnCreated()
    {
        int year = DateTime.Now.Year;
        YearDropdown.SetOptions(Enumerable.Range(0, year - FirstYear + 1).Select(back => (year - back).ToString()));
        MonthDropdown.SetOptions(months);
        DayDropdown.SetOptions(Enumerable.Range(1, 31).Select(day => day.ToString()));
    }

    /// <summary>"Jan 5 2001".</summary>
    public string GetDOB() =>
        string.Join(' ', new[] { MonthDropdown, DayDropdown, YearDropdown }.Select(list => list.Options[Math.Max(list.Value, 0)].Text));

    /// <summary>The date, or null if the month has no such day.</summary>
    public DateTime? Date => DateTime.TryParseExact(GetDOB(), "MMM d yyyy", null, DateTimeStyles.None, out var date) ? date : null;
}
