using Everglow.Entities;

namespace Everglow.Fight;

// Skills, hits, deaths and their rewards.

/// <summary>Uses a skill. A dead target is not sent.</summary>
public sealed class RequestGar(int slot, Entity? target)
    : Request("gar", slot, target is { currentState: not Entity.State.Dead } ? target.TargetString : "");
public sealed class RequestAttackInput(List<string> p) : Request("gai", p);
public sealed class RequestAttackStream(List<string> p) : Request("gas", p);

public sealed class RequestImpact : Request
{
    public RequestImpact(int impactID, string? targetString = null) : base("gimp", impactID)
    {
        if (targetString != null) Params!.Add(targetString);
    }
}

/// <summary>The result of a monster's attack with tiles on the ground.</summary>
public sealed class RequestMonHit : Request
{
    public RequestMonHit(string monster, string node, bool escaped) : base("gmah", monster, node)
    {
        if (escaped) Params!.Add("1");
    }

    public RequestMonHit(string monster, string node, int hits) : base("gmah", monster, node)
    {
        if (hits <= 0) Params!.Add("1");
        else if (hits > 1) Params!.AddRange(["0", Text(hits)]);
    }
}

public sealed class RequestPlayerHit : Request
{
    public RequestPlayerHit(string key, IEnumerable<string> monsters) : base("pmah", key) => Params!.AddRange(monsters);
}

public sealed class RequestSetSpellstoneQuickslot(int itemID) : Request("setSpellstoneQuickslot", itemID);
public sealed class RequestHitboxes() : Request("hitboxes", new List<string>());
public sealed class RequestHate(bool on) : Request("hate", on);
public sealed class RequestResPlayerTimed(int playerID) : Request("resPlayerTimed", playerID);

public sealed class RequestPickupCollect(int pickupID) : Request("pickupCollect", pickupID);

public sealed class RequestMonReq(List<string> p) : Request("gmai", p);
