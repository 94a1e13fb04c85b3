using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Scripts;
using Everglow.World;

namespace Everglow.Client.Tests.Assets;

/// <summary>Maps that take all the time there is. The game goes on.</summary>
public sealed class GreedyMapTests
{
    static string Many(int count, string one) => string.Concat(Enumerable.Repeat(one, count));

    static readonly Dictionary<string, string> Things = new()
    {
        ["states that call states"] = $"""
            <Object>
              <Object id="again"><ActionState AutoStart="true"/><AS_Timer_WithEndAction minTimer="0.01" maxTimer="0.01" endAction="RunActionState" EndActionGameObject="#a"/></Object>
              <Object id="a"><ActionState/><AS_ActionState_DoAllActions TargetActionState="#again"/>{Many(200, """<AS_ActionState_DoAllActions TargetActionState="#b"/>""")}</Object>
              <Object id="b"><ActionState/>{Many(200, """<AS_ActionState_DoAllActions TargetActionState="#c"/>""")}</Object>
              <Object id="c"><ActionState/>{Many(1000, "<AS_AddVariable_Int/>")}</Object>
            </Object>
            """,
        ["bursts"] = $"""
            <Object>{Many(2000, $"""
                <Object><ParticleSystem Duration="1000"><Bursts>{Many(20, """<Burst Repeats="10000" Gap="0.000002" Count="0 0"/>""")}</Bursts></ParticleSystem></Object>
                """)}</Object>
            """,
        ["wanderers in each other's way"] = $"""
            <Object>{Many(2000, """<Object><BoxCollider/><AS_MoveBrain minPause="0" maxPause="0.1"/></Object>""")}</Object>
            """,
    };

    [Theory]
    [InlineData("states that call states")]
    [InlineData("bursts")]
    [InlineData("wanderers in each other's way")]
    public void No_frame_lasts_whatever_a_map_does(string what)
    {
        using var game = new GameRun();
        game.Enter();
        game.Do(() => ArchiveRightsTests.Bring(Things[what]));
        for (int i = 0; i < 5; i++)
        {
            double before = ProcessorTime.Now;
            game.Frames(1);
            Assert.InRange(ProcessorTime.Now - before, 0, 1);
        }
    }

    [Fact]
    public void What_has_no_time_left_in_a_frame_comes_in_later_ones_once_and_in_its_order()
    {
        using var game = new GameRun();
        ActionVariables.Clear();
        game.Enter();
        game.Do(static () => ArchiveRightsTests.Bring($"""
            <Object>
              <Object><ActionState AutoStart="true"/><AS_DoEvent><On event="Events" to="#a" call="ActionState.StartActions"/><On event="Events" to="#b" call="ActionState.StartActions"/></AS_DoEvent></Object>
              <Object id="a"><ActionState/><AS_Disable_GameObject GameObjectToDisable="#a"/>{Many(200, """<AS_ActionState_DoAllActions TargetActionState="#c"/>""")}<AS_Enable_GameObject GameObjectToEnable="#step"/></Object>
              <Object id="b"><ActionState/><AS_Enable_GameObject GameObjectToEnable="#listener"/></Object>
              <Object id="c"><ActionState/>{Many(100, """<AS_ActionState_DoAllActions TargetActionState="#d"/>""")}</Object>
              <Object id="d"><ActionState/>{Many(1000, "<AS_AddVariable_Int/>")}</Object>
              <Object name="Step" id="step" active="false"/><Object name="Listener" id="listener" active="false"/>
            </Object>
            """));
        var thing = Scenes.Find("Thing")!;
        game.Until(() => thing.Find("Listener")!.IsActive, "the end of the script");
        Assert.Equal((true, 20_000_000), (thing.Find("Step")!.IsActive, ActionVariables.Get("NumberTest", 0)));
    }

    [Fact]
    public void A_map_cannot_fill_the_memory_with_what_few_things_hold()
    {
        using var game = new GameRun();
        game.Expect("it needs more than");
        game.Enter();
        int before = Host.Current.ObjectCount;
        string points = string.Join(';', Enumerable.Range(0, 50_000).Select(static i => $"{i % 100} {i % 99}"));
        game.Do(() => ArchiveRightsTests.Bring($"<Object>{Many(2000, """<Use template="Part"/>""")}</Object>",
            $"""<Object><LineRenderer Points="{points}"/></Object>"""));
        Assert.Null(Scenes.Find("Thing"));
        Assert.True(Area.currentArea.IsAlive());
        Assert.True(Host.Current.ObjectCount <= before + 5);
    }
}
