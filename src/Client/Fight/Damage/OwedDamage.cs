/*
 * Keeps a caster's damage from the server's news until the animation shows it. A skill instance
 * takes a number, each hit opens a list under it with getDamageQueueIndex, addDamageQueue fills
 * that list, and getDamageQueue hands the lists out, oldest first. When an instance ends or is
 * cleared, what is left is shown or settled, so that no target waits for it. The lock guards
 * DamageQueue; showing and settling happen after it is released. The extension members at the end
 * offer all this on Entity itself.
 */
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Fight;

/// <summary>Damage of an entity's skills that has not been shown yet: a list of tickets for each hit of each skill instance.</summary>
public sealed class OwedDamage(Entity caster)
{
    readonly Lock _damageQueueLock = new();
    readonly HashSet<int> NodeInstanceIDs = [];
    readonly Dictionary<int, List<List<DamageTicket>>> DamageQueue = [];

    /// <summary>Gives a skill instance the lowest free number.</summary>
    public int getNodeInstanceID()
    {
        // With 0 and 2 live, the new instance gets 1.
        int id = 0;
        while (isNodeInstanceLive(id)) id++;
        NodeInstanceIDs.Add(id);
        var casts = caster.animation.OrNull()?.Cues.Casts;
        // Numbers are used again, so what the casts hold under this one must go before the new
        // instance begins.
        casts?.ForgetCastsFor(id);
        casts?.ReleaseParkedOn(id);
        return id;
    }

    /// <summary>
    /// A number counts as taken while it is reserved, has an entry in the queue or is active in the
    /// animation. Without the last two, a new skill could get the number of one whose hits are
    /// still waiting, and their tickets would mix.
    /// </summary>
    public bool isNodeInstanceLive(int id)
    {
        if (NodeInstanceIDs.Contains(id)) return true;
        lock (_damageQueueLock)
            if (DamageQueue.ContainsKey(id)) return true;
        return caster.animation.OrNull()?.isInstanceActive(id) == true;
    }

    /// <summary>A skill instance has ended: damage that no animation will show is shown now.</summary>
    public void freeNodeInstanceID(int id)
    {
        var control = caster.animation.OrNull();
        bool isOwed;
        // If the animation still has the instance queued, the tickets stay for it, and their entry
        // keeps the number taken.
        lock (_damageQueueLock) isOwed = DamageQueue.ContainsKey(id) && control?.hasQueuedInstance(id) != true;
        if (isOwed) NodeDamage.ForceDispense(caster, id);
        CueSheet.Find(control)?.ClearInstance(id);
        NodeInstanceIDs.Remove(id);
    }

    /// <summary>Adds the ticket list of the next hit.</summary>
    /// <returns>Its index.</returns>
    public int getDamageQueueIndex(int id)
    {
        lock (_damageQueueLock)
        {
            if (!DamageQueue.TryGetValue(id, out var lists)) DamageQueue[id] = lists = [];
            lists.Add([]);
            return lists.Count - 1;
        }
    }

    /// <summary>
    /// A ticket for an unknown instance or an index out of range is ignored.
    /// </summary>
    public void addDamageQueue(int id, int index, DamageTicket ticket)
    {
        lock (_damageQueueLock)
            if (DamageQueue.TryGetValue(id, out var lists) && index >= 0 && index < lists.Count) lists[index].Add(ticket);
    }

    /// <summary>Takes the tickets of the oldest hit; null when there is none.</summary>
    public List<DamageTicket>? getDamageQueue(int id)
    {
        lock (_damageQueueLock)
        {
            if (!DamageQueue.TryGetValue(id, out var lists)) return null;
            if (lists.Count > 0)
            {
                var oldest = lists[0];
                lists.RemoveAt(0);
                return oldest;
            }
            DamageQueue.Remove(id);
            NodeInstanceIDs.Remove(id);
            return null;
        }
    }

    /// <summary>
    /// An entry whose lists have all been taken gives false here, though isNodeInstanceLive still
    /// calls its number live.
    /// </summary>
    public bool hasDamageQueue(int id)
    {
        lock (_damageQueueLock) return DamageQueue.TryGetValue(id, out var lists) && lists.Count > 0;
    }

    public int[] GetDamageQueueInstanceIDs()
    {
        // A copy, so the caller may clear queues while going through it.
        lock (_damageQueueLock) return [.. DamageQueue.Keys];
    }

    public bool damageQueueHasTarget(int id, string targetString)
    {
        lock (_damageQueueLock)
        {
            var lists = DamageQueue.GetValueOrDefault(id);
            return lists?.Exists(list => list.Exists(ticket => ticket.targetString == targetString)) == true;
        }
    }

    /// <summary>Lets an aura appear together with the hit that applies it.</summary>
    /// <returns>Whether a ticket for that target waits.</returns>
    public bool updateDamageQueueAura(int id, string target, string aura, AuraNotifyMeta meta)
    {
        bool isFound = false;
        lock (_damageQueueLock)
            foreach (var list in DamageQueue.GetValueOrDefault(id) ?? [])
                foreach (var ticket in list)
                {
                    // There is no stop at the first match: the aura is added to every waiting
                    // ticket for the target, in all hits of the instance. TryAdd keeps the meta
                    // that came first.
                    if (ticket.targetString != target) continue;
                    isFound = true;
                    (ticket.auraName ??= []).TryAdd(aura, meta);
                }
        return isFound;
    }

    /// <summary>Lets the caster's energy change with the next hit.</summary>
    public void updateDamageQueueResource(int id, int casterRP)
    {
        lock (_damageQueueLock)
            if (DamageQueue.GetValueOrDefault(id) is [var next, ..])
            {
                if (next.Count > 0) next[0].casterRP = casterRP;
                else Log.Error($"[COMBAT] [{caster.TargetString}] No damage ticket to attach resource change to (instance {id})");
            }
    }

    /// <summary>Removes a skill instance that has no hits left.</summary>
    public void checkDamageQueue(int id)
    {
        lock (_damageQueueLock)
            if (DamageQueue.TryGetValue(id, out var lists) && lists.Count == 0)
            {
                DamageQueue.Remove(id);
                NodeInstanceIDs.Remove(id);
            }
    }

    /// <summary>
    /// Takes the lists out under the lock and settles them after it; the number is released last.
    /// </summary>
    public void clearDamageQueue(int id)
    {
        List<List<DamageTicket>>? lists;
        lock (_damageQueueLock) DamageQueue.Remove(id, out lists);
        settleStranded(lists);
        NodeInstanceIDs.Remove(id);
    }

    public void clearDamageQueues()
    {
        List<DamageTicket>[] lists;
        lock (_damageQueueLock)
        {
            if (DamageQueue.Count == 0 && NodeInstanceIDs.Count == 0) return;
            // Must be copied before Clear, as SelectMany alone would read the queue only later,
            // when it is empty.
            lists = [.. DamageQueue.Values.SelectMany(static of => of)];
            DamageQueue.Clear();
        }
        settleStranded(lists);
        NodeInstanceIDs.Clear();
    }

    /// <summary>Damage that will not be shown no longer delays any death.</summary>
    void settleStranded(IEnumerable<List<DamageTicket>>? lists)
    {
        foreach (var list in lists ?? [])
            foreach (var ticket in list)
            {
                // Told even if the target is no longer found, because the energy belongs to the
                // caster; SettleTicket ignores a null target.
                NodeDamage.TellEnergy(caster, ticket);
                BattleTextBouncer.SettleTicket(Entity.Nearby(ticket.targetString), ticket);
            }
    }
}

static class OwedDamageOfEntity
{
    extension(Entity caster)
    {
        // The members below all reach the record through Part, which gets the factory for it; the
        // lambda receives the entity and captures nothing.
        OwedDamage Owed => caster.Part(static it => new OwedDamage(it));
        public int getNodeInstanceID() => caster.Owed.getNodeInstanceID();
        public void freeNodeInstanceID(int id) => caster.Owed.freeNodeInstanceID(id);
        public int getDamageQueueIndex(int id) => caster.Owed.getDamageQueueIndex(id);
        public void addDamageQueue(int id, int index, DamageTicket ticket) => caster.Owed.addDamageQueue(id, index, ticket);
        public List<DamageTicket>? getDamageQueue(int id) => caster.Owed.getDamageQueue(id);
        public bool hasDamageQueue(int id) => caster.Owed.hasDamageQueue(id);
        public int[] GetDamageQueueInstanceIDs() => caster.Owed.GetDamageQueueInstanceIDs();
        public bool damageQueueHasTarget(int id, string targetString) => caster.Owed.damageQueueHasTarget(id, targetString);
        public bool updateDamageQueueAura(int id, string target, string aura, AuraNotifyMeta meta) =>
            caster.Owed.updateDamageQueueAura(id, target, aura, meta);
        public void updateDamageQueueResource(int id, int casterRP) => caster.Owed.updateDamageQueueResource(id, casterRP);
        public void checkDamageQueue(int id) => caster.Owed.checkDamageQueue(id);
        public void clearDamageQueue(int id) => caster.Owed.clearDamageQueue(id);
        public void clearDamageQueues() => caster.Owed.clearDamageQueues();
    }
}
