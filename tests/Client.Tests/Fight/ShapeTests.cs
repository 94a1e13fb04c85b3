/*
 * Puts players and a monster into a monster's shape and back while they die, change cells, are
 * targeted or are hit, and checks which figure shows. Arrive brings in a guest and waits until he
 * is dressed; Transform then sends the shape and waits for it. HasShape looks for the shape's
 * object under eGO, while HasFigure counts visible sprites under avtGO. Tests compare the two
 * together, since either both or neither showing would be wrong.
 */
using Everglow.Assets;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Client.Tests.Fight;

/// <summary>An entity in a monster's shape gets its own figure back, whatever happens meanwhile.</summary>
public sealed class ShapeTests : IDisposable
{
    /// <summary>
    /// It names the same bundle as Puddles, here as a node of an attack instead of as data of a
    /// user or a move.
    /// </summary>
    const string Become =
        "[{'Name':'MonTransform','Bundle':{'ID':10,'Filename':'monsters/mirelets.ostrel3d','VersionContent':1},'Linkage':'Mirelet','Scale':0.9}]";

    readonly Arena arena = new();

    public void Dispose() => arena.Dispose();

    GameRun Run => arena.Run;
    static AssetBundleData Puddles => new("monsters/mirelets.ostrel3d") { ID = 10, VersionContent = 1 };

    /// <summary>
    /// With isShaped the guest arrives already in the shape, through his user data. The action
    /// atOnce runs in the same step as the arrival, before the wait for his clothes.
    /// </summary>
    Player Arrive(bool isShaped = false, Action? atOnce = null)
    {
        // A user with equipment is copied through JSON, so the new identity below does not alter
        // the one in the area data. First throws if nobody wears anything.
        string worn = JsonConvert.SerializeObject(Area.areaData!.uoBranch!.First(user => user.eqp?.Count > 0));
        var user = JsonConvert.DeserializeObject<ComUserData>(worn)!;
        (user.uid, user.Name, user.strFrame, user.x, user.y, user.intState) = (901, "Guest", "Enter", 0, -12, 1);
        if (isShaped) (user.monTransformBundle, user.monTransformLinkage, user.monTransformScale) = (Puddles, "Mirelet", 1);
        Run.Do(() =>
        {
            new ResponseAreaAdd { userData = user }.Execute();
            atOnce?.Invoke();
        });
        var guest = Entity.getPlayer(901)!;
        Dressed(guest);
        return guest;
    }

    void Dressed(Player guest)
    {
        // The animation must exist and the dressing be over; checking sprites earlier could count
        // a half-built figure.
        Run.Until(() => guest.animation.IsAlive() && !guest.IsDressing, "the guest's clothes");
        Run.Frames(5);
    }

    void Transform(Player who)
    {
        arena.Attack(Become, -1, NodeStatusCode.Branch, who.TargetString);
        // The shape does not have to be there at once, so its object is awaited before the own
        // figure is checked to be hidden.
        Run.Until(() => HasShape(who), "the shape");
        Assert.False(HasFigure(who));
    }

    static bool HasShape(Player who) => who.eGO!.Find("Mirelet(Clone)") != null;

    static bool HasFigure(Player who)
    {
        var parts = new List<SpriteRenderer>();
        who.avtGO!.GetAllBelow(parts);
        // A few sprites that stay visible do not make a figure: 10 enabled parts still count as
        // none, 11 as one.
        return parts.Count(static part => part.Enabled) > 10;
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_player_who_dies_in_a_monster_shape_respawns_as_himself(bool deathFirst)
    {
        var guest = Arrive();
        Transform(guest);
        Run.Do(() =>
        {
            // Both messages arrive in one step, in either order, and must leave the same result:
            // dead, with 0 HP.
            if (deathFirst) new ResponsePlayerDeath { userID = guest.ID }.Execute();
            new MonDeath { targetString = guest.TargetString, HP = 0, efbTargetString = "m:900" }.Execute();
            if (!deathFirst) new ResponsePlayerDeath { userID = guest.ID }.Execute();
        });
        Assert.Equal((Entity.State.Dead, 0), (guest.currentState, guest.HP));
        Run.Do(() => new ResponseResPlayer { unm = guest.Name, HP = 50, MaxHP = 250 }.Execute());
        Run.Frames(2);
        Assert.Equal((false, true), (HasShape(guest), HasFigure(guest)));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_player_who_leaves_in_a_monster_shape_returns_with_his_present_one(bool stillShaped)
    {
        var guest = Arrive();
        Transform(guest);
        // Without the shape all three fields are null, which tells the client that the player now
        // has his own figure.
        void Move(string frame, bool isShaped) => Run.Do(() => new ResponseCellMove
        {
            unm = guest.Name, Frame = frame, Pad = "Spawn", x = 0, y = -12,
            monTransformBundle = isShaped ? Puddles : null, monTransformLinkage = isShaped ? "Mirelet" : null,
            monTransformScale = isShaped ? 1 : null,
        }.Execute());
        Move("Lane", true);
        // He left the cell shaped, so in the unshaped case the shape has to be dropped on the
        // strength of this message alone.
        Move("Enter", stillShaped);
        Dressed(guest);
        // The wait is only for the shaped case; in the other the shape should not come and the
        // wait could not be met.
        if (stillShaped) Run.Until(() => HasShape(guest), "the shape");
        Assert.Equal((stillShaped, !stillShaped), (HasShape(guest), HasFigure(guest)));
    }

    [Fact]
    public void A_target_that_changes_its_shape_has_the_feet_of_that_shape_and_the_mark_at_them()
    {
        var guest = Arrive();
        // The target is set before the change, so the mark starts on the own figure and has to
        // follow to the shape and back.
        Run.Do(() => Arena.Player.setTarget(guest));
        float own = guest.GetFootprintWidth();
        Transform(guest);
        var shape = guest.eGO!.Find("Mirelet(Clone)")!;
        // Same compares the reference: the ring must be the shape's own object, not one that
        // merely equals it.
        Assert.Same(shape.FindDeep("FootprintRing")!.Transform, guest.FootprintRing);
        Assert.True(shape.FindDeep("TargetShadow(Clone)") is { IsActiveInScene: true });
        arena.Attack("[{'Name':'MonTransform','detransform':true}]", -1, NodeStatusCode.Branch, guest.TargetString);
        Run.Frames(2);
        Assert.Equal(own, guest.GetFootprintWidth());
        // The pattern also fails on null, so a missing mark is caught as well as a hidden one.
        Assert.True(guest.avtGO!.FindDeep("TargetShadow(Clone)")?.GetBelow<SpriteRenderer>() is { Enabled: true });
    }

    [Fact]
    public void The_description_of_a_map_leaves_out_monsters_in_another_shape()
    {
        string Describe()
        {
            // Otherwise the second call would find the first description again.
            arena.Sent.Clear();
            Run.Do(static () => new ResponseMapGen().Execute());
            Run.Until(() => arena.Sent.Exists(static line => line.Contains("mapCapture")), "the description");
            return arena.Sent.Find(static line => line.Contains("mapCapture"))!;
        }
        // The description is JSON inside a JSON string, so its quotes appear in the sent line with
        // a backslash before them.
        const string Foe = "{\\\"id\\\":1,";
        // Finding the monster first gives the later absence its meaning: the search text does
        // match when he is listed.
        Assert.Contains(Foe, Describe());
        arena.Attack(Become, -1, NodeStatusCode.Branch, "m:900");
        Run.Until(() => arena.Foe.isMonTransformed, "the shape");
        Assert.DoesNotContain(Foe, Describe());
    }

    [Fact]
    public void A_shape_that_ends_before_the_figure_is_built_is_never_shown()
    {
        // The end of the shape comes in the same step as the arrival, and the 30 frames below
        // leave time for a late shape to show up.
        var guest = Arrive(true,
            static () => Arena.Say("[{'Name':'MonTransform','detransform':true}]", -1, NodeStatusCode.Branch, "p:901"));
        Run.Frames(30);
        Assert.Equal((false, true), (HasShape(guest), HasFigure(guest)));
    }

    [Fact]
    public void Hits_flash_the_monster_shape_and_later_the_own_figure()
    {
        var player = Arena.Player;
        bool Lights()
        {
            var parts = new List<SpriteRenderer>();
            player.eGO!.GetAllBelow(parts);
            parts.RemoveAll(static part => !part.Enabled);
            // The materials are noted before the hit and compared in the same order straight after
            // it; one changed part is enough to count as a flash.
            var own = parts.ConvertAll(static part => part.Material);
            Run.Do(() => player.animation!.Hit());
            bool isLit = !own.SequenceEqual(parts.ConvertAll(static part => part.Material));
            // These frames let the flash pass, so that the next call does not note lit materials
            // as the normal ones.
            Run.Frames(15);
            return isLit;
        }
        Assert.True(Lights());
        Transform(player);
        Assert.True(Lights());
        arena.Attack("[{'Name':'MonTransform','detransform':true}]", -1, NodeStatusCode.Branch);
        Run.Frames(2);
        Assert.True(Lights());
    }
}
