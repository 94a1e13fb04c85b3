using Everglow.Core;

namespace Everglow.Client.Tests.Core;

public sealed class StartOptionsTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("everglow").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    StartOptions Read(string? file, params string[] args)
    {
        if (file != null) File.WriteAllText(Path.Combine(folder, ServerFile.Name), file);
        return StartOptions.Read(args, folder);
    }

    [Fact]
    public void The_file_beside_the_program_names_the_server_and_options_go_before_it()
    {
        Assert.Equal((null, BuildEnvironment.CONTENT), (Read(null).Server, Read(null).Environment));
        const string file = """{"server": "https://a/game", "account": "https://b", "environment": "STAGE", "key": "secret"}""";
        var plain = Read(file);
        Assert.Equal(("https://a/game", "https://b", BuildEnvironment.STAGE, "secret"),
            (plain.Server, plain.Account, plain.Environment, plain.Key));
        var changed = Read(file, "--account", "https://c", "--environment", "live");
        Assert.Equal(("https://a/game", "https://c", BuildEnvironment.LIVE), (changed.Server, changed.Account, changed.Environment));
        var other = Read(file, "--server", "https://d");
        Assert.Equal(("https://d", null, BuildEnvironment.LIVE, ""), (other.Server, other.Account, other.Environment, other.Key));
    }

    [Theory]
    [InlineData("--platform", "phone", "android")]
    [InlineData("--state", "sad", "Pressed")]
    [InlineData("--environment", "HOME", "STAGE")]
    [InlineData("--drive", "none.txt", "none.txt")]
    [InlineData("--events", "none.json", "none.json")]
    public void An_unknown_value_is_refused_with_what_there_is(string option, string value, string named)
    {
        Assert.Contains(named, Assert.Throws<FormatException>(() => Read(null, option, value)).Message);
        Assert.Equal("android", Read(null, "--platform", "Android").Platform);
    }

    [Theory]
    [InlineData("""{"account": "https://b"}""", "server")]
    [InlineData("""{"server": "https://a", "enviroment": "LIVE"}""", "enviroment")]
    [InlineData("{", "server.json")]
    [InlineData("""{"server": "play.example.org/game"}""", "play.example.org/game")]
    public void A_file_that_makes_no_sense_is_told_and_not_passed_over(string file, string named) =>
        Assert.Contains(named, Assert.Throws<FormatException>(() => Read(file)).Message);
}
