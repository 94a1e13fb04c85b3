using Everglow.Assets;
using Everglow.Combat;
using Everglow.Core;
using Everglow.Core.Comm;
using Everglow.Core.Comm.Messages;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Client.Tests.Fights;

/// <summary>Who has the shape of a monster gets his own back, whatever happens to him.</summary>
public sealed class ShapeTests : IDisposable
{
    const string Puddle = "[{'Name':'MonTransform','Bundle':{'ID':10,'Filename':'monsters/mirelets.ostrel3d','VersionContent':1},'Linkage':'Mirelet','Scale':0.9},{'Name':'AuraOpacity','Targets':['$'],'AuraName':'Puddle','Opacity':0.6}]";

    readonly Arena arena = new();
    GameRun Run => arena.Run;

    public void Dispose() => arena.Dispose();

    static ComUserData Guest()
    {
        string worn = JsonConvert.SerializeObject(Area.areaData!.uoBranch!.First(user => user.eqp?.Count > 0));
        var user = JsonConvert.DeserializeObject<ComUserData>(worn)!;
        (user.uid, user.Name, user.strFrame, user.x, user.y, user.intState) = (901, "Guest", "Enter", 0, -12, 1);
        return user;
    }

    Player Arrive()
    {
        Run.Do(() => new ResponseAreaAdd { userData = Guest() }.Execute());
        var guest = Entity.getPlayer(901)!;
        Run.Until(() => guest.animation.IsAlive() && !guest.IsDressing, "the guest's clothes");
        Run.Frames(5);
        return guest;
    }

    static SpriteRenderer[] Seen(Entity who)
    {
        var all = new List<SpriteRenderer>();
        who.eGO!.GetAllBelow(all);
        return [.. all.Where(part => part.Enabled && part.Color.A > 0.99f)];
    }

    static ResponseCellMove Move(string frame, bool shaped) => new()
    {
        unm = "Guest", Frame = frame, Pad = "Spawn", x = 0, y = -12,
        monTransformBundle = shaped ? new("monsters/mirelets.ostrel3d") { ID = 10, VersionContent = 1 } : null, monTransformLinkage = shaped ? "Mirelet" : null, monTransformScale = shaped ? 1 : null,
    };

    [Fact]
    public void Comes_and_goes()
    {
        var guest = Arrive();
        int whole = Seen(guest).Length;
        arena.Attack(Puddle.Replace("$", guest.TargetString), caster: guest.TargetString);
        Run.Until(() => guest.eGO!.FindDeep("Mirelet(Clone)") != null || guest.eGO.Transform.Children.Any(c => c.Object.Name.Contains("Mirelet")), "puddle");
        Run.Frames(5);
        int puddle = Seen(guest).Length;
        Run.Do(() => Move("Lane", true).Execute());
        Run.Frames(5);
        Run.Do(() => Move("Enter", true).Execute());
        Run.Until(() => guest.animation.IsAlive() && !guest.IsDressing, "the guest's clothes");
        Run.Frames(60);
        int again = Seen(guest).Length;
        Assert.Fail($"{whole} {puddle} {again} {string.Join(",", guest.eGO!.Transform.Children.Select(c => c.Object.Name))}");
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Dies(bool deathFirst)
    {
        var guest = Arrive();
        int whole = Seen(guest).Length;
        arena.Attack(Puddle.Replace("$", guest.TargetString), caster: guest.TargetString);
        Run.Until(() => guest.eGO!.Transform.Children.Any(c => c.Object.Name.Contains("Mirelet")), "puddle");
        Run.Frames(5);
        Run.Do(() =>
        {
            if (deathFirst) new ResponsePlayerDeath { userID = guest.ID }.Execute();
            new MonDeath { targetString = guest.TargetString, HP = 0, efbTargetString = "m:900" }.Execute();
            if (!deathFirst) new ResponsePlayerDeath { userID = guest.ID }.Execute();
        });
        Run.Frames(30);
        int dead = Seen(guest).Length;
        Run.Do(() => new ResponseResPlayer { unm = guest.Name, HP = 50, MaxHP = 265 }.Execute());
        Run.Frames(30);
        Assert.Fail($"{whole} {dead} {Seen(guest).Length} {guest.HP}");
    }

    [Fact]
    public void Ends_before_seen()
    {
        var user = Guest();
        (user.monTransformBundle, user.monTransformLinkage, user.monTransformScale) = (new("monsters/mirelets.ostrel3d") { ID = 10, VersionContent = 1 }, "Mirelet", 1);
        Run.Do(() =>
        {
            new ResponseAreaAdd { userData = user }.Execute();
            Arena.Say("[{'Name':'MonTransform','detransform':true}]", -1, NodeStatusCode.Branch, "p:901");
        });
        var guest = Entity.getPlayer(901)!;
        Run.Until(() => guest.animation.IsAlive() && !guest.IsDressing, "the guest's clothes");
        Run.Frames(60);
        Assert.Fail($"{guest.isMonTransformed} {Seen(guest).Length}");
    }

    [Fact]
    public void Blow_of_gone()
    {
        Run.Do(() => Arena.Say($"[{Arena.Blow(Arena.Player.TargetString, 30, 200)},{{'Name':'PlayerAnimation','Animation':'Attack1'}}]", -1, NodeStatusCode.Success, "m:900"));
        int before = Arena.Player.damageTickets;
        Run.Frames(3);
        Run.Do(() => new ResponseRespawnMon { monID = 2, monMapID = 900, monBranch = new Monbranch { MonMapID = 900, MonID = 2, strFrame = "x", intState = 1 } }.Execute());
        Run.Frames(100);
        Assert.Fail($"{before} {Arena.Player.damageTickets} {Arena.Player.HP}");
    }

    [Fact]
    public void Own_flash()
    {
        var me = Arena.Player;
        int whole = Seen(me).Length;
        arena.Attack(Puddle.Replace("$", me.TargetString), caster: me.TargetString);
        Run.Until(() => me.eGO!.Transform.Children.Any(c => c.Object.Name.Contains("Mirelet")), "puddle");
        Run.Frames(5);
        int puddle = Seen(me).Length;
        var mat = Everglow.Engine.Resources.Library.Load<Material>("White");
        int White() { var all = new List<SpriteRenderer>(); me.eGO!.GetAllBelow(all); return all.Count(p => p.Enabled && p.Material == mat); }
        Run.Do(() => me.animation!.Hit());
        Run.Frames(1);
        int flash = White();
        Run.Frames(20);
        Run.Do(() => me.Die(0));
        Run.Frames(30);
        int dead = Seen(me).Length;
        Run.Do(() => new ResponseResPlayer { unm = me.Name, HP = 50, MaxHP = 265 }.Execute());
        Run.Frames(100);
        int back = Seen(me).Length;
        Run.Do(() => me.animation!.Hit());
        Run.Frames(1);
        Assert.Fail($"whole {whole} puddle {puddle} flash {flash} dead {dead} back {back} flash {White()}");
    }
}
