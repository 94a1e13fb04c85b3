using System.Numerics;
using System.Text;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

public sealed class TextTests
{
    readonly Host host = new(HostOptions.Headless);

    public TextTests() => Library.MountGame();

    static TextLabel Label(string text, float width = 1000, float height = 300, float size = 20)
    {
        var it = new SceneObject("Label");
        var rect = it.Add<UiRect>();
        rect.SizeDelta = new(width, height);
        var label = it.Add<TextLabel>();
        (label.Text, label.Size) = (text, size);
        return label;
    }

    /// <summary>The text line by line as it is drawn.</summary>
    static string Shown(TextLabel label)
    {
        var all = new StringBuilder();
        var glyphs = label.Layout.Glyphs;
        foreach (var line in label.Layout.Lines)
        {
            if (all.Length > 0) all.Append('|');
            for (int i = line.FirstGlyph; i < line.FirstGlyph + line.GlyphCount; i++) all.Append(glyphs[i].Source < label.Text.Length ? label.Text[glyphs[i].Source] : '…');
        }
        return all.ToString();
    }

    [Fact]
    public void Letters_come_from_the_font_or_the_ones_that_help_it_out()
    {
        var text = Library.Load<Font>("Fonts/Text")!;
        Assert.True(text.Has(new('Ж')) && text.Has(new('Ω')));
        Assert.False(text.HasAny(new(0x1F600)));
        Assert.Equal(0.6f, text.Advance(new(0x1F600)));
        Assert.InRange(text.Advance(new('m')), 0.7f, 0.95f);
    }
}
