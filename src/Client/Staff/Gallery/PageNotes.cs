using Everglow.Engine.Text;

namespace Everglow.Staff;

/// <summary>Shows the newest messages of a page.</summary>
public sealed class PageNotes : Component
{
    const int Most = 40;

    [Required] public TextLabel? Label;

    readonly List<string> lines = [];

    public void Say(string line)
    {
        lines.Insert(0, $"{Clock.Now,6:0.00}  {line}");
        if (lines.Count > Most) lines.RemoveAt(Most);
        Label!.Text = string.Join('\n', lines);
    }
}
