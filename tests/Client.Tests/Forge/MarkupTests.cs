/*
 * Checks how SfMarkup turns the marks in texts about nodes into rich text.
 */
using System.Text.RegularExpressions;
using Everglow.Forge;

namespace Everglow.Client.Tests.Forge;

/// <summary>Texts that the server has about nodes.</summary>
public sealed partial class MarkupTests : GraphTestBase
{
    [GeneratedRegex("<color=[^>]*>")]
    private static partial Regex Colors { get; }

    /// <summary>
    /// Colour tags are shortened to brackets, so the actual colours do not matter here.
    /// {PlayerAnimation} is replaced because the palettes have such a node; {Nobody} and unpaired
    /// marks stay as they are.
    /// </summary>
    [Theory]
    [InlineData("A *big* [Field] of {PlayerAnimation}", "A (<b>big</b>) (Field) of <b>(Player Animation)</b>")]
    [InlineData("2*3 and 4* [1] {Nobody} [open", "2*3 and 4* [1] {Nobody} [open")]
    [InlineData("One\n• two\n• three", "One\n<size=35%> \n</size><hang>(• )two</hang>\n<hang>(• )three</hang>")]
    [InlineData("", "")]
    public void Marks_become_colours_and_the_rest_stays(string text, string rich) =>
        Assert.Equal(rich, Colors.Replace(SfMarkup.ToRich(text), "(").Replace("</color>", ")")
            .Replace("<indent=0.8em><line-indent=-0.8em>", "<hang>").Replace("</line-indent></indent>", "</hang>"));
}
