/*
 * Starts a game with the main player and one targeted monster, for tests that feed server messages
 * straight into the client. Say builds a ResponseAttack and executes it at once, while Attack does
 * the same inside Run.Do; Say is for callers already in such a step who want several messages
 * handled together. Requests that the client sends meanwhile gather in Sent. Dispose must run,
 * since the listener hangs on a static event.
 */
using Everglow.Core;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Client.Tests.Fight;

/// <summary>The player in front of a monster that does nothing by itself. The test plays the part of the server.</summary>
public sealed class Arena : IDisposable
{
    public readonly GameRun Run = new();
    /// <summary>
    /// Grows for the whole test, so clear it before asserting that something was not sent.
    /// </summary>
    public readonly List<string> Sent = [];

    public Arena()
    {
        Run.Enter();
        Run.Frames(30);
        // Added only after entering, which keeps the requests of the arrival out of Sent.
        Tellum.RawRequestSent.Add(Hear);
        Run.Do(() => Foe = Put(900, 4));
        // The figure appears some frames after the monster is added, and tests use its animation
        // at once.
        Run.Until(() => Foe.animation != null && Foe.eGO?.Get<Walk>() != null, "the monster");
        Run.Do(() => Player.setTarget(Foe));
        Run.Frames(5);
    }

    public Monster Foe { get; private set; } = null!;
    public static Player Player => Entity.mainPlayer!;
    public static Combat Driver => Combat.Instance!;

    void Hear(string line) => Sent.Add(line);

    /// <summary>
    /// Call it within Run.Do. A negative distance puts the monster on the player's other side; with
    /// 100 HP, a hit of 30 leaves 70.
    /// </summary>
    public static Monster Put(int id, float beside)
    {
        var at = Player.getPosition();
        var monster = Area.currentArea!.addNewMonster(new Monbranch
        {
            MonMapID = id, MonID = 1, strMonName = "Dummy", strFrame = Player.Frame, x = at.X + beside, y = at.Y, intHPMax = 100,
            intState = 1, Level = 1, reactionType = Entity.ReactionType.Hostile,
            Bundle = new("monsters/mirelets.ostrel3d") { VersionContent = 1 }, strLinkage = "Mirelet",
        });
        monster.spawnMonster();
        return monster;
    }

    /// <summary>The server's response to a skill.</summary>
    public void Attack(string nodes, int slot = 1, NodeStatusCode status = NodeStatusCode.Success, string? caster = null, bool wait = true,
        int seq = 0, int afterSeq = 0, string? error = null) =>
        Run.Do(() => Say(nodes, slot, status, caster, wait, seq, afterSeq, error));

    /// <summary>
    /// Single quotes in the nodes become double quotes before parsing, so a node's text cannot
    /// contain an apostrophe. The caster is the main player unless another is named.
    /// </summary>
    public static void Say(string nodes, int slot = 1, NodeStatusCode status = NodeStatusCode.Success, string? caster = null,
        bool wait = true, int seq = 0, int afterSeq = 0, string? error = null) =>
        new ResponseAttack
        {
            Caster = caster ?? Player.TargetString,
            Nodes = JArray.Parse(nodes.Replace('\'', '"')),
            Slot = slot,
            Wait = wait,
            StatusCode = status,
            Seq = seq,
            AfterSeq = afterSeq,
            Error = error,
        }.Execute();

    /// <summary>A damage node for one hit.</summary>
    public static string DamageNode(string target, int damage, int left, int type = 0) =>
        $"{{'Name':'Damage','Targets':['{target}'],'DamageTypes':[{type}],'Damages':[{damage}],'TargetHPs':[{left}]}}";

    public void Dispose()
    {
        Tellum.RawRequestSent.Remove(Hear);
        Run.Dispose();
    }
}
