/*
 * Reads the order of areas from the table in the docs page, loads the client's assembly with
 * ArchUnitNET and fails when a type depends on an area listed further down. AreaOf joins the two,
 * so its names must match the table's.
 */
using System.Text.RegularExpressions;
using ArchUnitNET.Domain;
using ArchUnitNET.Loader;
using Everglow.Core;
using Everglow.Engine.Resources;

namespace Everglow.Client.Tests;

/// <summary>Data flows one way: an area uses those that stand before it in the table of docs/how-it-works.md.</summary>
public sealed partial class DirectionTests
{
    /// <summary>
    /// Multiline lets ^ match at the start of each line, so a row whose first cell is a capitalised
    /// name in backticks yields that name.
    /// </summary>
    [GeneratedRegex(@"^\| `([A-Z]\w+)` \|", RegexOptions.Multiline)]
    private static partial Regex Rows();

    [Fact]
    public void Areas_use_only_those_that_stand_before_them()
    {
        string page = File.ReadAllText(Path.Combine(Path.GetDirectoryName(Library.MountGame()!)!, "docs/how-it-works.md"));
        var areas = Rows().Matches(page).Select(row => row.Groups[1].Value).ToList();
        var client = new ArchLoader().LoadAssemblies(typeof(Main).Assembly).Build();
        // An unlisted area has to fail here: its rank below would be -1, and that check passes
        // over it.
        Assert.Empty(client.Types.Select(AreaOf).Where(area => area != "" && !areas.Contains(area)).Distinct());

        var upward = (from type in client.Types
                      from use in type.Dependencies
                      let ranks = (From: areas.IndexOf(AreaOf(type)), To: areas.IndexOf(AreaOf(use.Target)))
                      where ranks.From >= 0 && ranks.From < ranks.To
                      select $"{areas[ranks.From]}.{type.Name} uses {areas[ranks.To]}.{use.Target.Name}").Distinct();
        Assert.Empty(upward);
    }

    /// <summary>The area in its namespace; empty for classes that are not the client's.</summary>
    static string AreaOf(IType type) =>
        type is GenericParameter ? ""
            : type.Namespace?.FullName.Split('.') is ["Everglow", var area] && area != "PracticeServer" ? area : "";
}
