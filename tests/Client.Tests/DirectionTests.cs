using System.Text.RegularExpressions;
using ArchUnitNET.Domain;
using ArchUnitNET.Loader;
using Everglow.Core;
using Everglow.Engine.Resources;

namespace Everglow.Client.Tests;

/// <summary>Data flows one way: an area uses those that stand before it in the table of docs/how-it-works.md.</summary>
public sealed partial class DirectionTests
{
    /// <summary>The classes that still use a later area, and what would change that. Remove a class here once it no longer does.</summary>
    static readonly (string From, string To, string Classes, string Why)[] LeftToDo =
    [
        ("World", "Figures", "Game MapCell MapPrefab NPCButton", "a cell waits until its people are dressed"),
        ("World", "Story", "Area Game MapGoToCell NPCButton", "a map loads its dialogs and quests before it opens, and some exits ask for a quest"),
        ("World", "Fight", "Game MapChangeArea MapGoToCell", "nobody leaves in the middle of a skill"),
        ("World", "Hud", "Area Game", "a new map closes the dialog, and Game knows the two panels"),
        ("Items", "Fight", "ResponseEquipItem", "another class ends the effects of auras"),
        ("Items", "Social", "equipMultiple", "the record holds the guild"),
        ("Story", "Hud", "ApopGreeting", "a dialog hides what lies over the world"),
        ("Fight", "Social", "NodeCrowdSay", "a skill lets monsters speak"),
    ];

    [GeneratedRegex(@"^\| `([A-Z]\w+)` \|", RegexOptions.Multiline)]
    private static partial Regex Rows();

    [Fact]
    public void Areas_use_only_those_that_stand_before_them()
    {
        string page = File.ReadAllText(Path.Combine(Path.GetDirectoryName(Library.MountGame()!)!, "docs/how-it-works.md"));
        var areas = Rows().Matches(page).Select(row => row.Groups[1].Value).ToList();
        var client = new ArchLoader().LoadAssemblies(typeof(Main).Assembly).Build();
        Assert.Empty(client.Types.Select(AreaOf).Where(area => area != "" && !areas.Contains(area)).Distinct());

        var upward = (from type in client.Types
                      from use in type.Dependencies
                      let ranks = (From: areas.IndexOf(AreaOf(type)), To: areas.IndexOf(AreaOf(use.Target)))
                      where ranks.From >= 0 && ranks.From < ranks.To
                      select $"{areas[ranks.From]}.{type.Name} uses {areas[ranks.To]}").ToHashSet();
        var known = LeftToDo.SelectMany(pair => pair.Classes.Split(' '), (pair, name) => $"{pair.From}.{name} uses {pair.To}").ToHashSet();
        Assert.Empty(upward.Except(known));
        Assert.Empty(known.Except(upward));            // no longer uses a later area: remove it from the list
    }

    /// <summary>The area in its namespace; empty for classes that are not the client's.</summary>
    static string AreaOf(IType type) => type.Namespace?.FullName.Split('.') is ["Everglow", var area] && area != "PracticeServer" ? area : "";
}
