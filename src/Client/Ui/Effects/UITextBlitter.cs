using System.Text;
using Everglow.Engine.Text;

namespace Everglow.Ui;

/// <summary>Types a text letter by letter.</summary>
[LooksOnly, ForArchives]
public sealed class UITextBlitter : Component
{
    const int EarlyBreak = 4;

    public TextLabel? text;
    /// <summary>Whether it is typing.</summary>
    public bool blit;
    public string? blitthis;
    /// <summary>The text that is shown so far.</summary>
    public string blitto = "";
    /// <summary>The index of the next letter.</summary>
    public int blitindex;
    /// <summary>Whether the lines have been split; set to false to start with a new text.</summary>
    public bool blitcheck;
    public bool enable_LipFlaps, talking;
    public int flaptime, linelength = 32;

    string? spacedtext;

    protected override void OnFixedStep()
    {
        if (!blit) return;
        Type();
        if (text.IsAlive()) text.Text = blitto;
        if (enable_LipFlaps && flaptime > 0) flaptime--;
    }

    void Type()
    {
        if (!blitcheck)
        {
            spacedtext = blitthis == null ? null : BreakLines(blitthis);
            (blitcheck, blitto) = (true, "");
        }
        if (spacedtext == null) return;
        if (blitindex < spacedtext.Length && blitto != spacedtext)
        {
            blitto += spacedtext[blitindex++];
            if (enable_LipFlaps && blitto != spacedtext) talking = true;
            return;
        }
        blitto = spacedtext;
        if (enable_LipFlaps) talking = false;
    }

    /// <summary>Breaks each line at the first blank near its end.</summary>
    string BreakLines(string source)
    {
        var lines = new StringBuilder();
        int end = linelength;
        for (int i = 0; i < source.Length; i++)
        {
            lines.Append(source[i]);
            if (source[i] != ' ' || i < end - EarlyBreak) continue;
            lines.Append('\n');
            end += linelength;
        }
        return lines.ToString();
    }
}
