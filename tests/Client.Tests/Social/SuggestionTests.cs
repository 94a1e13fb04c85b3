using Everglow.Entities;
using Everglow.Social;
using Everglow.World;

namespace Everglow.Client.Tests.Social;

public sealed class SuggestionTests
{
    public SuggestionTests()
    {
        Player.createMainPlayer(new ComUserData { uid = 7, Name = "Rowan", strGender = "M", intLevel = 2 });
        Game.serverName = "Lamplight";
    }

    [Theory]
    [InlineData("he", "help", 0)]
    [InlineData("wisper", "whisper", 1)]
    [InlineData("hlep", "help", 1)]
    [InlineData("", "help", 0)]
    public void Typing_errors_are_counted_from_the_beginning(string typed, string word, int errors) =>
        Assert.Equal(errors, CommandSuggestions.PrefixTypoDistance(typed, word));

    [Theory]
    [InlineData("w", "whisper")]
    [InlineData("hlep", "help")]
    [InlineData("goto", "goto")]
    [InlineData("sagarestart", "resetsaga")]
    public void The_best_command_comes_first(string typed, string best) =>
        Assert.Equal(best, CommandSuggestions.GetSuggestions(typed, 300)[0].Command);

    [Fact]
    public void Commands_without_access_are_not_suggested() =>
        Assert.DoesNotContain(CommandSuggestions.GetSuggestions("charedit", 300), static one => one.Command == "charedit");

    [Fact]
    public void Players_stand_in_one_group_with_their_relation()
    {
        Party.UpdatePartyData([new() { name = "Marla" }, new() { name = "Odo" }, new() { name = "Rowan" }], "Marla");
        FriendsList.Init([new() { ID = 1, Name = "Marla", Server = "Lamplight" }, new() { ID = 2, Name = "Pim", Server = "Lamplight" },
            new() { ID = 3, Name = "Bea", Server = "Offline" }, new() { ID = 1, Name = "Twice" }]);
        static string Show(ParamSource source,
            string typed = "") => string.Join("; ", ValueSuggestions.GetParamValueSuggestions(source, typed, 300)
            .Select(static group =>
                group.Label + ": "
                    + string.Join(", ", group.Values.Select(static one => one.Value + (one.Label == null ? "" : $" ({one.Label})")))));
        Assert.Equal("Party: Marla (Friend), Odo; Friends: Pim", Show(ParamSource.WhisperTarget));
        Assert.Equal("Party: Marla (Friend)", Show(ParamSource.WhisperTarget, "ma"));
        Assert.Equal("Friends: Marla, Pim", Show(ParamSource.PartyInvite));
        Assert.Equal(": Bea, Marla, Pim", Show(ParamSource.Friend));
    }

    [Theory]
    [InlineData("/w ", 2, 0, 3, "", 0)]
    [InlineData("/w \"Old N", 2, 0, 3, "Old N", 0)]
    [InlineData("/w \"Old Nib\"  hello", 2, 1, 14, "hello", 1)]
    [InlineData("/say a b c", 1, 0, 9, "c", 2)]
    public void The_cursor_knows_which_parameter_is_typed(string line, int parameters, int index, int start, string partial, int whole)
    {
        var at = UIChatActions.GetParamCursor(line, line.IndexOf(' '), parameters);
        Assert.Equal((index, start, partial, whole), (at.ParamIndex, at.TokenStartAbsolute, at.PartialValue, at.CompletedValues.Count));
    }
}
