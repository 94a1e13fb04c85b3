/*
 * Reads the results of hits into tickets and shows them, either at once or when an animation
 * lands. NodeDamage.Execute puts tickets that must wait into the caster's queue under the instance
 * number, and NodeDispenseDamage and ForceDispense take them out again by the same number. Auras
 * and energy that came with a hit are applied by TellRest at that point. NodeInstantDamage goes
 * round the queue and sets health itself, while NodeHit adds hit times to the cues of an
 * animation.
 */
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Figures;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>The results of a hit: they are shown when it lands.</summary>
static class NodeDamage
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        var tickets = ReadTickets(node);
        // Queued tickets wait for the caster's animation, and a dead caster would not get to its
        // hit.
        bool atOnce = node.Read("Immediate", false) || caster.hasDied || caster.currentState == Entity.State.Dead;
        int index = -1;
        if (caster is Monster attacker) attacker.allowHitInterrupt = true;
        foreach (var ticket in tickets)
        {
            var target = NodeKeys.Find(ticket.targetString);
            bool concernsPlayer = caster.isMainPlayer || target is { isMainPlayer: true };
            if (concernsPlayer)
            {
                // The counter goes up when the ticket arrives, not when it is shown, and damage
                // over time is left out.
                if (ticket.dType != BattleTextBouncer.DamageType.DoT) DamageTicketManager.IncrementDisplayCounter(target);
                if (!atOnce)
                {
                    // Asked for once, on the first ticket that has to wait, so that the tickets
                    // queued by this node lie under one index. A node that queues nothing asks for
                    // none.
                    if (index < 0) index = caster.getDamageQueueIndex(instanceID);
                    // The target may be null here when the main player is the caster. The ticket
                    // keeps the name, and the entity is looked up again when it is shown.
                    caster.addDamageQueue(instanceID, index, ticket);
                }
                else if (target != null) Show(caster, target, ticket);
            }
            // For fights between others only the health changes.
            else if (target != null) target.HP = ticket.targetHP;

            if (target == null) continue;
            // The first monster found becomes the target of a player who has none; later ones
            // leave it alone.
            if (caster.isMainPlayer && caster.target == null && target is Monster) caster.setTarget(target);
            if (target is Monster { walk: { } legs }) legs.targetPlayer = caster;
            if (caster is Monster monster && monster.inSameFrame() && TurnOn(monster, target, node.Read("pace", 1f))) break;
        }
        caster.checkDamageQueue(instanceID);
    }

    /// <summary>A ticket for each target that the server names; its lists run side by side.</summary>
    public static List<DamageTicket> ReadTickets(JObject node)
    {
        // Texts and NeedList throw a FormatException when a list is missing, so no ticket is made
        // from half a node.
        var targets = node.Texts("Targets");
        JArray types = node.NeedList("DamageTypes"), damages = node.NeedList("Damages"), healths = node.NeedList("TargetHPs");
        // The shortest list decides: three targets with two damages give two tickets.
        int count = Math.Min(Math.Min(targets.Count, types.Count), Math.Min(damages.Count, healths.Count));
        var tickets = new List<DamageTicket>(count);
        for (int i = 0; i < count; i++)
        {
            tickets.Add(new()
            {
                targetString = targets[i], targetHP = healths[i].Value<int>(),
                damage = damages[i].Value<int>(), dType = (BattleTextBouncer.DamageType)types[i].Value<int>(),
            });
        }
        // Reading has a side effect: PendingHP changes now, even if the tickets wait in the queue.
        // The list is optional, and targets that are not here are passed over.
        if (node["TargetPendingHPs"] is not JArray pending) return tickets;
        for (int i = 0; i < Math.Min(targets.Count, pending.Count); i++)
            if (NodeKeys.Find(targets[i]) is { } target) target.PendingHP = pending[i].Value<int>();
        return tickets;
    }

    /// <summary>A monster turns to its target and comes nearer.</summary>
    /// <returns>Whether the server or the target's charge decides its position.</returns>
    static bool TurnOn(Monster monster, Entity target, float pace)
    {
        var legs = monster.walk;
        if (!monster.NoTurn && target.eGO.OrNull() is { } it) legs?.LookAt(it.Transform.Position.X);
        // Facing and target are set before the check below, so a monster that may not move still
        // turns. NoTurn holds back the facing alone.
        monster.setTarget(target);
        if (target.isCharging || monster.NoMove || Combat.Instance is { mapHasGeometry: true }) return true;
        // Stored before Charge, so that the movement it starts finds the new pace.
        if (legs != null) legs.chargePace = pace;
        monster.Charge();
        return false;
    }

    /// <summary>
    /// Gives the sound and the number. Auras and energy are left to TellRest, so a caller that
    /// wants both must call both, as NodeDispenseDamage does.
    /// </summary>
    public static void Show(Entity caster, Entity target, DamageTicket ticket, Template? template = null, bool atFootprint = false)
    {
        Combat.Instance?.PlayResultSound(caster, target, ticket.dType, ticket.damage);
        BattleTextBouncer.Dispense(caster, target, ticket, template, atFootprint);
    }

    /// <summary>Applies what came with a hit: auras of the target, and the caster's energy.</summary>
    public static void TellRest(Entity caster, Entity target, DamageTicket ticket)
    {
        AuraNotifyMeta.Tell(ticket.auraName, target.TargetString, caster);
        TellEnergy(caster, ticket);
    }

    public static void TellEnergy(Entity caster, DamageTicket ticket)
    {
        // -1 stands for no energy value in the ticket; 0 is a real value and is applied.
        if (ticket.casterRP == -1) return;
        caster.TakeRP(ticket.casterRP, ticket.told);
        // Checked after the new energy is set, since the slots depend on it.
        if (caster.isMainPlayer) UISkillSlots.Instance?.checkSkillMana();
    }

    /// <summary>Shows all damage that no animation will show any more.</summary>
    public static void ForceDispense(Entity caster, int instanceID)
    {
        // Each call must take out the tickets it returns and give null once none are left, or this
        // loop would not end.
        while (caster.getDamageQueue(instanceID) is { } tickets)
            foreach (var ticket in tickets)
            {
                if (NodeKeys.Find(ticket.targetString) is not { } target)
                {
                    Log.Error($"[DAMAGE] ForceDispense: target {ticket.targetString} not found, skipping");
                    continue;
                }
                // The try is inside the loop, so that one failing ticket does not cost the others.
                // Dispense is called directly instead of Show, so no result sound is played here.
                try
                {
                    TellRest(caster, target, ticket);
                    BattleTextBouncer.Dispense(caster, target, ticket);
                }
                catch (Exception error)
                {
                    Log.Error($"[DAMAGE] ForceDispense failed for {caster.TargetString} (target {ticket.targetString}): {error.Message}");
                }
            }
    }
}

/// <summary>Damage without an attack animation: it is shown at once.</summary>
static class NodeInstantDamage
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.inSameFrame()) return;
        bool atFeet = node.Read("RingNumbers", false);
        foreach (var ticket in NodeDamage.ReadTickets(node))
        {
            if (NodeKeys.Find(ticket.targetString) is not { } target) continue;
            // Hits on other players show no number; for them the health below is all that changes.
            if (target is { isPlayer: false } or { isMainPlayer: true })
            {
                if (ticket.dType != BattleTextBouncer.DamageType.DoT) target.damageTickets++;
                NodeDamage.Show(caster, target, ticket, caster.isPlayer ? Combat.Instance?.popupStream : null, atFeet);
            }
            // Nothing waits in a queue here, so health is set at once for each target found.
            target.HP = ticket.targetHP;
        }
        // Played once for the node, however many tickets it had. The player's own transform is
        // passed for both places, so there is no distance between them.
        if (node.Read("ImpactSound", "") is not "" and var sound && Entity.mainPlayer?.eGO.OrNull()?.Transform is { } ear)
            AudioManager.PlayPanned(ear, ear, SFXType.Me, sound);
    }
}

/// <summary>Shows the next hit of the player's skill now.</summary>
static class NodeDispenseDamage
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        if (!caster.isMainPlayer) return;
        // Takes one batch from the queue; without one, null becomes an empty list and nothing
        // happens.
        foreach (var ticket in caster.getDamageQueue(instanceID) ?? [])
        {
            if (NodeKeys.Find(ticket.targetString) is { } target)
            {
                NodeDamage.TellRest(caster, target, ticket);
                NodeDamage.Show(caster, target, ticket);
            }
            else Log.Error($"[DAMAGE] NodeDispenseDamage: target {ticket.targetString} not found, skipping");
        }
    }
}

/// <summary>One more hit at a given time of the animation.</summary>
static class NodeHit
{
    public static void Execute(Entity caster, int instanceID, JObject node)
    {
        // The main player counts without a frame check, a monster has to be in the same frame, and
        // other players get no extra hit.
        bool isShown = caster.isMainPlayer || caster is Monster && caster.inSameFrame();
        if (!isShown || caster.animation.OrNull() is not { } control) return;
        control.Cues.For(node.Need<string>("Animation")).queuedHit.Add(node.Need<float>("Time"));
    }
}
