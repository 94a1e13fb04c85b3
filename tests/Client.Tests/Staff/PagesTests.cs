using System.Text.RegularExpressions;
using Everglow.Engine.Resources;

namespace Everglow.Client.Tests.Staff;

/// <summary>The documentation.</summary>
public sealed partial class PagesTests
{
    // Links, and paths from the project's root. Words in capitals are placeholders.
    [GeneratedRegex(@"\]\((?<link>[^):#]+)\)|`(?<path>(src|content|tests|docs|tools|benchmarks|\.ci)/[^`\s]*)`")]
    private static partial Regex Places();

    [Fact]
    public void Every_file_and_folder_named_in_the_documentation_exists()
    {
        string root = Path.GetDirectoryName(Library.MountGame()!)!;
        var missing = new List<string>();
        foreach (string page in new[] { "README.md", "docs/how-it-works.md", "content/README.md", "content/Practice/README.md",
            "tests/Drive/README.md" })
            foreach (Match place in Places().Matches(File.ReadAllText(Path.Combine(root, page))))
            {
                string named = place.Groups["link"].Success ? Path.Combine(Path.GetDirectoryName(page)!, place.Groups["link"].Value)
                    : place.Groups["path"].Value;
                if (!named.Split('/').Any(part => part is "NAME" or "Name.xml" or "NAME.xml") && !Path.Exists(Path.Combine(root, named)))
                    missing.Add($"{page}: {named}");
            }
        Assert.Empty(missing);
    }
}
