using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;
using Everglow.Ui;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Plays skills: performs the nodes that the server sends, and answers its questions.</summary>
public sealed class CombatPlayer : Singleton<CombatPlayer>
{
    public const string CANCEL_INPUT = "__inputcancel__";

    static readonly HashSet<string> warnings = [];
    [PerVisit] static readonly List<PendingMonsterSpell> pendingMonsterSpells = [];
    [PerVisit] static SceneObject? _ProjectileContainer;

    readonly record struct PendingMonsterSpell(Entity caster, int instanceID, string state, SpellData spell, string target);

    /// <summary>By slot: whether the skill goes on until its key is released.</summary>
    public readonly bool[] TriggeredSkills = new bool[7];

    /// <summary>The slot of the player's skill whose nodes are performed now; -1 for none.</summary>
    public static int CurrentNodeSlot { get; private set; } = -1;

    public bool IsTriggered(int slot) => slot >= 0 && slot < TriggeredSkills.Length && TriggeredSkills[slot];

    /// <summary>A held skill is over, also if its key is still down.</summary>
    internal void EndHold(int slot)
    {
        if (!IsTriggered(slot)) return;
        TriggeredSkills[slot] = false;
        if (MaximumSkillHoldBar.Get()?.Slot == slot) MaximumSkillHoldBar.End(MaximumSkillHoldBar.Modes.Hold);
    }

    /// <summary>The parent of projectiles and their impacts.</summary>
    public static Transform? ProjectileContainer
    {
        get
        {
            if (!_ProjectileContainer.IsAlive()) _ProjectileContainer = Scenes.Find("Singletons/Combat/ProjectileManager");
            return _ProjectileContainer?.Transform;
        }
    }

    /// <summary>Performs the nodes of a skill one by one. A faulty node is skipped.</summary>
    /// <param name="slot">The caster's skill; -1 for none.</param>
    /// <param name="wait">Whether the skill has ended with them.</param>
    /// <param name="seq">The server's number for the cast; 0 for none.</param>
    public void ProcessNodes(Entity caster, JArray? nodes, int slot, bool wait, int seq)
    {
        bool isMain = caster.isMainPlayer;
        var skill = isMain && slot != -1 ? Entity.myPlayerData.ClassData.getSkill(slot) : null;
        bool isHeld = skill != null && !wait && Skill.IsAboveFlex(skill.Action) && Combat.Instance?.MayHold(slot) == true;
        if (isHeld && slot < TriggeredSkills.Length) TriggeredSkills[slot] = true;
        // A held animation that has not begun yet is no longer needed.
        if (isMain && wait) caster.animation.OrNull()?.Cues.DropQueuedLoop(slot);
        int id = caster.getNodeInstanceID();
        if (seq >= 1) caster.animation.OrNull()?.Cues.Casts.RecordCast(seq, id);
        int outerSlot = CurrentNodeSlot;
        CurrentNodeSlot = isMain ? slot : -1;
        bool lacksDamage = false;
        try { lacksDamage = Perform(caster, id, nodes); }
        finally
        {
            FlushPendingMonsterSpells();
            CurrentNodeSlot = outerSlot;
            if (caster is Monster monster) CheckContent(monster, id, slot, lacksDamage);
            caster.animation.OrNull()?.Cues.DropRejectedVariants(id);
            caster.freeNodeInstanceID(id);
            if (isMain)
            {
                if (wait)
                {
                    EndHold(slot);
                    EndLeftLoop(caster, slot);
                }
                Combat.Instance?.ExecutionState.SetWaitingForServer(false);
            }
        }
    }

    /// <summary>
    /// A spell whose target has died meanwhile plays nothing that would end the cast's animation, and no other skill could follow.
    /// </summary>
    static void EndLeftLoop(Entity caster, int slot)
    {
        if (caster.animation.OrNull() is { currentAnimation: LoopingCombatAnimation loop, queuedAnimations.Count: 0 } control
            && loop.slot == slot)
            control.Cues.CancelLoop();
    }

    /// <returns>Whether they play an animation that does no damage.</returns>
    static bool Perform(Entity caster, int instanceID, JArray? nodes)
    {
        bool isAnimated = false, hasDamage = false;
        for (int i = 0; i < nodes?.Count; i++)
        {
            if (nodes[i] is not JObject node || (string?)node["Name"] is not { Length: > 0 } name) continue;
            isAnimated |= name == "PlayerAnimation";
            hasDamage |= name is "Damage" or "InstantDamage";
            if (!Node.Execute.TryGetValue(name, out var step)) continue;
            try { step(caster, instanceID, node); }
            catch (Exception error)
            {
                string place = $"{caster.TargetString} (instance {instanceID}) at index {i} (node '{name}')";
                Log.Error($"[COMBAT] ProcessNodes failed for {place}: {error.Message}");
            }
        }
        return isAnimated && !hasDamage;
    }

    /// <summary>Warns the makers of monsters about missing nodes, once for each attack.</summary>
    static void CheckContent(Monster monster, int id, int slot, bool lacksDamage)
    {
        if (lacksDamage) WarnOnce(monster, slot, "plays an animation but has no Damage node");
        if (!monster.hasDamageQueue(id) || !monster.inSameFrame() || monster.animation.OrNull()?.isInstanceActive(id) != false) return;
        Log.Debug($"[COMBAT] {monster.TargetString} instance {id} tickets have no owning animation");
        WarnOnce(monster, slot, "deals damage with no attack animation bound");
    }

    static void WarnOnce(Monster monster, int slot, string fault)
    {
        string warning = $"{monster.Name} attack chain (slot {slot + 1}) {fault}";
        if (warnings.Add(warning) && Entity.mainPlayer is { } player && player.isStaff()) ChatLines.Warn(warning);
    }

    /// <summary>Keeps a monster's spell until all nodes have been performed, when all its damage is known.</summary>
    public static void DeferMonsterSpell(Entity caster, int instanceID, string state, SpellData spell, string target) =>
        pendingMonsterSpells.Add(new(caster, instanceID, state, spell, target));

    static void FlushPendingMonsterSpells()
    {
        if (pendingMonsterSpells.Count == 0) return;
        var spells = pendingMonsterSpells.ToArray();
        pendingMonsterSpells.Clear();
        foreach (var (caster, id, state, spell, target) in spells)
        {
            if (caster.animation.OrNull() is not { } control) continue;
            if (caster.hasDamageQueue(id))
            {
                var attack = new CombatAnimationObject(caster, id, state, spell, Skill.ActionType.Regular);
                if (state == "") attack.ShowAtOnce();
                else control.queuedAnimations.Enqueue(attack);
            }
            else if (NodeKeys.Find(target) is { } aim)
            {
                var cast = new SpellAnimationObject(aim, state, spell);
                if (state == "") cast.showSpell();
                else control.Play(cast);
            }
        }
    }

    /// <summary>Answers a question of the server about a skill.</summary>
    public void GetNodeInput(Entity caster, JObject request, ReturnTypes returnType, string? contextId)
    {
        int slot = caster.isMainPlayer ? request.Read("slot", -1) : -1;
        string name = (string?)request["Name"] ?? "", context = contextId ?? "";
        if (!Node.Input.TryGetValue(name, out var question))
        {
            SendInputCancel(slot, contextId);
            return;
        }
        request["contextId"] = context;
        List<string> found;
        try { found = question(caster, request); }
        catch (Exception error)
        {
            Log.Error($"[COMBAT] GetNodeInput failed for {name} ({caster.TargetString} slot {slot}): {error.Message}");
            found = NodeKeys.Cancelled;
        }
        if (found == NodeKeys.Cancelled)
        {
            SendInputCancel(slot, contextId);
            return;
        }
        if (returnType == ReturnTypes.manual || found == NodeKeys.Later) return;
        if (returnType == ReturnTypes.always || found.Count > 0)
        {
            Combat.Instance?.StampCombatSend();
            Tellum.Instance?.sendRequest(new RequestAttackInput([(string?)request["slot"] ?? "", context, name, .. found]));
            return;
        }
        // A cast is answered only if it is interrupted, and a charge on arrival.
        bool isCharging = Combat.Instance?.ExecutionState is { ChargePacket.Count: > 0 } skills && skills.ChargingSlot == slot;
        if (name != "Cast" && !isCharging) SendInputCancel(slot, contextId);
    }

    public void SendInputCancel(int slot, string? contextId)
    {
        if (slot < 0) return;
        Combat.Instance?.StampCombatSend();
        Tellum.Instance?.sendRequest(new RequestAttackInput([slot.ToString(), contextId ?? "", CANCEL_INPUT]));
    }

    /// <summary>Sends an answer that was not known at once.</summary>
    public void SendNodeInput(RequestAttackInput request)
    {
        if (Combat.Instance is { } driver)
        {
            driver.lastTS = Combat.Now;
            driver.StampCombatSend();
        }
        Tellum.Instance?.sendRequest(request);
    }

    public static bool IsTileNode(string name) =>
        name is "HitTiles" or "TileWave" or "TileCluster" or "TileTrack" or "TileSafe" or "TileMove";

    /// <summary>Answers a question of the server about a monster's attack.</summary>
    public void GetMonsterInput(string casterString, JObject request, long requestTS)
    {
        string name = (string?)request["Name"] ?? "";
        if (!Node.MonsterInput.TryGetValue(name, out var question)) return;
        if (IsTileNode(name) && NodeKeys.Find(casterString) is Monster monster) monster.noHitInterrupt = true;
        try
        {
            if (question(casterString, request, requestTS) is { Count: > 0 } answer)
                Tellum.Instance?.sendRequest(new RequestMonReq(answer));
        }
        catch (Exception error) { Log.Error($"[COMBAT] GetMonsterInput failed for {name} ({casterString}): {error.Message}"); }
    }
}
