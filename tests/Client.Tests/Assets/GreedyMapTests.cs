using Everglow.Engine.Scene;
using Everglow.World;

namespace Everglow.Client.Tests.Assets;

/// <summary>Maps that take all the time there is. The game goes on, and so does the rest of the map.</summary>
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
        ["now and then a long frame"] = $"""
            <Object>
              <Object id="again"><ActionState AutoStart="true"/><AS_Timer_WithEndAction minTimer="0.2" maxTimer="0.2" endAction="RunActionState" EndActionGameObject="#a"/></Object>
              <Object id="a"><ActionState/><AS_ActionState_DoAllActions TargetActionState="#again"/>{Many(200, """<AS_ActionState_DoAllActions TargetActionState="#b"/>""")}</Object>
              <Object id="b"><ActionState/>{Many(100, """<AS_ActionState_DoAllActions TargetActionState="#c"/>""")}</Object>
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
    [InlineData("now and then a long frame")]
    [InlineData("bursts")]
    [InlineData("wanderers in each other's way")]
    public void What_takes_all_the_time_again_and_again_is_switched_off(string what)
    {
        using var game = new GameRun();
        game.Expect("too much time", "too many steps");
        game.Enter();
        game.Do(() => ArchiveRightsTests.Bring(Things[what]));
        var thing = Scenes.Find("Thing")!.Transform;
        var all = new List<Component>();
        Area.currentAreaGO!.GetAllBelow(all);
        game.Until(() => all.Exists(static it => it.IsOffForGood), "an end of it");
        Assert.All(all.Where(static it => it.IsOffForGood), it => Assert.True(it.Transform.IsBelow(thing)));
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
        Assert.InRange(Host.Current.ObjectCount - before, 0, 5);
    }
}
