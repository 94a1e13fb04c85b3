using Everglow.Engine.Scene;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>The Wickworks at a server that knows nothing of dungeons, and brings all monsters back as in any other map.</summary>
public sealed class WorksTests : OnBareServer
{
    const string Hall = "R1-2";
    /// <summary>The one that this visit keeps, and one that it does without.</summary>
    const int Guard = 6, Spare = 8;

    public WorksTests()
    {
        server.Square =
            $$"""{"Cmd":"AreaJoin","areaName":"wickworks-1","strMapName":"wickworks","DisplayName":"Works","Bundle":{"ID":3,"Filename":"maps/wickworks.ostrel3d","VersionContent":1},"PrefabName":"wickworks","areaId":3,"Frame":"Enter","Pad":"Spawn","monBranch":[{{string.Join(',', new[] { Guard, Spare }.Select(Monster))}}]}""";
        server.Answer("moveToCell",
            static words => [$$"""{"Cmd":"CellJoin","Frame":"{{words[0]}}","Pad":"{{words[1]}}","monsterSpawns":[{{Monster(Spare)}}]}"""]);
    }

    static string Monster(int pad) =>
        $$"""{"MonID":104,"MonMapID":{{pad}},"strMonName":"Guard {{pad}}","strLinkage":"Mirelet","Bundle":{"ID":10,"Filename":"monsters/mirelets.ostrel3d","VersionContent":1},"Level":1,"intHP":90,"intHPMax":90,"intState":1,"Scale":1,"strFrame":"{{Hall}}","x":{{pad}},"y":-9}""";

    string Present() => string.Join(' ', Area.currentArea!.Monsters.Keys.Order());

    [Fact]
    public void A_hall_opens_when_its_guard_is_dead_and_nobody_comes_back()
    {
        const string Gate = "PathBlocker (gate to R1-3)";
        game.Enter();
        game.Do(() => Area.currentArea!.GoToCell(Hall, "Spawn"));
        game.Until(() => Area.currentArea!.CurrentCell?.Object.Name == Hall, "the hall");
        server.Send($$"""{"Cmd":"RespawnMon","monID":104,"monMapID":{{Spare}},"monBranch":{{Monster(Spare)}}}""");
        game.Frames(150);
        Assert.Equal($"{Guard}", Present());
        Assert.NotNull(Scenes.Find(Gate));

        server.Send($$"""{"Cmd":"entityDeath","targetString":"m:{{Guard}}"}""");
        game.Until(() => Scenes.Find(Gate) == null, "the way on");
        game.Frames(100);
        server.Send($$"""{"Cmd":"RespawnMon","monID":104,"monMapID":{{Guard}},"monBranch":{{Monster(Guard)}}}""");
        game.Frames(50);
        Assert.Equal("", Present());

        // Whoever leaves now begins anew the next time.
        game.Do(static () => Area.SendTransfer("tallowby", "", "Enter", "Spawn"));
        Assert.Contains("fill again", UIConfirmation.instance!.textMessage.Text);
    }
}
