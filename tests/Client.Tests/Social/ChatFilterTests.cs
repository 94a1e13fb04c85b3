using System.Text.RegularExpressions;
using Everglow.Engine.Resources;
using Everglow.Social;

namespace Everglow.Client.Tests.Social;

public sealed class ChatFilterTests
{
    readonly string content = Library.MountGame()!;
    readonly ChatFilter filter = new();

    [Theory]
    [InlineData("hello there", null)]
    [InlineData("", null)]
    [InlineData("my new ring mail. Free tonight?", null)]
    [InlineData("free items in the chest by the mill", null)]
    [InlineData("write me: rowan@lamp.example or www.lamp.example", "You are not allowed to give out your email address!")]
    [InlineData("rowan at G mail . com", "You are not allowed to give out your email address!")]
    [InlineData("the password is on example.com", "You are not allowed to send URLs in chat!")]
    [InlineData("my P a s s w o r d is lamp", "Never share your password. That message was not sent.")]
    [InlineData("FREE  GOLD here", "That message looks like a scam and was not sent.")]
    public void Harmful_lines_are_refused_with_the_first_reason(string line, string? reason) =>
        Assert.Equal(reason, ChatFilter.BlockedReason(line));

    [Theory]
    [InlineData("you shit", "you ****")]
    [InlineData("you s.h-i_t.", "you *******.")]
    [InlineData("kill yourself now", "**** ******** now")]
    [InlineData("5shit4 and pushit", "5****4 and pushit")]
    [InlineData("FuCk<BR>it&NBSP;all", "**** it all")]
    public void Rude_words_are_masked_including_punctuation_between_letters(string line, string masked) =>
        Assert.Equal(masked, Regex.Replace(filter.profanityCheck(line, true).maskedMessage!, "[@#$!%&*]", "*"));

    [Fact]
    public void A_mask_continues_the_pattern_of_the_last_one()
    {
        string all = string.Concat(Enumerable.Range(0, 3).Select(_ => filter.profanityCheck("fuck", false).maskedMessage));
        Assert.Contains(all[..7], "@#$!%&*@#$!%&*");
        Assert.Equal(all[..5], all[7..]);
    }

    [Theory]
    [InlineData("xXfuckerXx", true)]
    [InlineData("Rowan", false)]
    [InlineData("GreatAssassin", false)]
    [InlineData("Peacock", false)]
    public void Names_are_refused_for_rude_words(string name, bool rude) => Assert.Equal(rude, ChatFilter.IsRude(name));

    [Fact]
    public void Harmless_words_pass()
    {
        string words = """
            analysis assassin bass class cockatoo cucumber document Dickens therapist scraped torpedo heroine thorny snigger niggardly Scunthorpe Penistone haboob
            swanker scumming sky-high fistful cocktail Essex Sussex saltwater absolute grape titan title button push-it shiitake who're she'll can't skill peacock
            bastard sword, brass hat, class clown, ring mail, Lesbos, porgy, denudes, retarder, pussycat, execute, specify, circumference, matter, scrap
            """;
        foreach (string file in Directory.GetFiles(Path.Combine(content, "Practice"), "*.json")) words += File.ReadAllText(file);
        Assert.Empty(filter.profanityCheck(words, false).terms);
    }
}
