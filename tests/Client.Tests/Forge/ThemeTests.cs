using System.Reflection;
using System.Text.RegularExpressions;
using Everglow.Engine.Resources;
using Everglow.Forge;

namespace Everglow.Client.Tests.Forge;

/// <summary>Who changes the theme changes the forge: its values are read, and nobody has a second one.</summary>
public sealed partial class ThemeTests
{
    static readonly string content = Library.MountGame()!, code = Path.Combine(content, "../src/Client/Forge");

    [GeneratedRegex("""\{(\w+)\}|(?:theme|Instance)\.(\w+)""")]
    private static partial Regex Read { get; }

    /// <summary>How the theme makes a value of others.</summary>
    [GeneratedRegex("public (?:Color|float) (\\w+) => (.+);")]
    private static partial Regex Made { get; }

    /// <summary>White is no colour: it leaves a picture as it is, or marks what is only there to be pressed.</summary>
    [GeneratedRegex("""(?<=["=])#(?!FFFFFF)[0-9A-Fa-f]{6}|Font="Fonts/.*?"|(?<=<TextLabel[^>]*) Size="\d""")]
    private static partial Regex Own { get; }

    static IEnumerable<string> Files(string folder, string pattern) =>
        Directory.EnumerateFiles(Path.Combine(content, folder), pattern, SearchOption.AllDirectories);

    static IEnumerable<string> Templates =>
        Files("Resources", "*.xml").Where(static file => File.ReadAllText(file).Contains(" theme=\"SkillForgeTheme\""));
    static IEnumerable<string> Classes => Files(code, "*.cs");

    [Fact]
    public void Every_value_is_read()
    {
        var read = Templates.Concat(Classes).Concat(Files("Art/UI", "*.svg"))
            .SelectMany(static file => Read.Matches(File.ReadAllText(file)))
            .Select(static it => it.Groups[1].Value + it.Groups[2].Value).ToHashSet();
        foreach (Match made in Made.Matches(File.ReadAllText(Path.Combine(code, "SkillForgeTheme.cs"))))
            if (read.Contains(made.Groups[1].Value)) read.UnionWith(made.Groups[2].Value.Split(' ', '.', '('));
        Assert.Empty(typeof(SkillForgeTheme).GetMembers(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
            .Where(static it => it is FieldInfo or PropertyInfo).Select(static it => it.Name).Except(read));
    }

    [Fact]
    public void The_forge_has_no_other_colours_and_letters() => Assert.Empty(new[] { "UI/Forge", "UI/Staff", "NodesB", "ComponentsB" }
        .SelectMany(static folder => Files("Resources/" + folder, "*.xml")).Concat(Files("Resources/UI", "SkillForge.xml")).Concat(Classes)
        .Where(static file => !file.EndsWith("SkillForgeTheme.cs"))
        .SelectMany(static file => Own.Matches(File.ReadAllText(file)).Select(own => $"{Path.GetFileName(file)}: {own}")));
}
