using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Forge;
using Everglow.Skills;

namespace Everglow.Client.Tests.Forge;

/// <summary>What staff see of a graph, and do with the pointer and the keys.</summary>
public sealed class GraphViewTests : IDisposable
{
    readonly GameRun run = new();
    readonly SkillForge forge;

    public GraphViewTests()
    {
        run.Enter("StaffMira");
        run.Do(() => Everglow.Hud.UIMiniMenu.Instance!.ToggleSkillForge());
        run.Until(static () => CharacterClass.AllSkills != null, "the skills");
        forge = Everglow.Ui.GameWindows.Find<SkillForge>()!;
        run.Do(() => forge.WC_Content.Press(2));
        run.Frames(20);
        run.Do(forge.SetupNodes);
        run.Frames(2);
    }

    public void Dispose() => run.Dispose();

    [Fact]
    public void Menu()
    {
        var menu = forge.graph.Object.Get<MainNodeEditor>()!.menu;
        int a = 0;
        run.Do(() => menu.Show(new ContextMenuBuilder().Add("One", () => a++).Add("More/Two", () => a++).Build()));
        run.Frames(3);
        Assert.Equal(2, menu.Object.Find("ContextPanel(Clone)")!.Find("Content")!.Transform.Children.Count);
    }
}
