/*
 * Checks on plain lists, without a running game, how lines of a cutscene are found, placed,
 * written and read back. The other tests in this folder compare whole lines and so build on these
 * rules.
 */
using System.Net;
using Everglow.Films;
using Everglow.Story;

namespace Everglow.Client.Tests.Films;

/// <summary>How the editor finds and writes the lines of a cutscene.</summary>
public sealed class PageLinesTests
{
    [Fact]
    public void A_line_belongs_to_one_thing_only()
    {
        // Holds near misses on purpose: numbers that begin or end with 3, another command with the
        // same number, a name that begins alike, and a command's name inside a value.
        List<string> page = ["Object{3|1}", "Object{30|1}", "Object{13|1}", "Actor{3|Run}",
            "Sound{3|Door|Play|0}", "Sound{3|Doorbell|Play|0}", "FadeToBlack", "Box{1|FadeToBlack}"];
        string Found(string command, params IEnumerable<object> values) => string.Join(' ', page.FindAll(PageLines.Of(command, values)));

        Assert.Equal("Object{3|1}", Found("Object", 3));
        Assert.Equal("Object{3|1} Object{30|1} Object{13|1}", Found("Object"));
        Assert.Equal("Sound{3|Door|Play|0}", Found("Sound", 3, "Door"));
        Assert.Equal("FadeToBlack", Found("FadeToBlack"));
    }

    /// <summary>
    /// New lines go before the first Redirect, while another Redirect goes after it.
    /// </summary>
    [Fact]
    public void What_leads_to_another_page_stays_last()
    {
        List<string> page = ["Timer{2}", "Redirect{end}"];
        page.WriteCommand("Camera", "1", "0");
        page.WriteCommand("Redirect", "start");
        page.WriteWord("FadeToBlack");
        Assert.Equal(["Timer{2}", "Camera{1|0}", "FadeToBlack", "Redirect{end}", "Redirect{start}"], page);
    }

    /// <summary>
    /// The second speech contains entities as plain text, which must not turn into signs on
    /// reading.
    /// </summary>
    [Theory]
    [InlineData("Salt & \"pepper\", <b>now</b>; 2 < 3")]
    [InlineData("write &lt;b&gt; and &amp; and &quot;")]
    public void Speech_is_the_same_for_every_reader(string speech)
    {
        var film = new Dialogger_Data { frames = [["SpawnBox{1}"], [BoxLine.Usual(1).With(BoxLine.Text, speech).ToString()]] };
        string sent = film.Write().Replace("<", "&lt;").Replace(">", "&gt;");
        foreach (string text in (string[])[film.Write(), sent, WebUtility.HtmlDecode(WebUtility.HtmlEncode(sent))])
            Assert.Equal(speech, Dialogger_Command.Create(Dialogger_Data.Read(text)!.frames![1][0]).GetString(BoxLine.Text));
    }

    /// <summary>
    /// Index 0 is the number, so setting index 2 leaves an empty value at 1.
    /// </summary>
    [Fact]
    public void What_would_cut_a_line_is_left_out_of_its_values() =>
        Assert.Equal("Box{1||a b c}", Dialogger_Command.Of("Box", "1").With(2, "a| b} {c").ToString());
}
