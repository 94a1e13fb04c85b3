namespace Everglow.Entities;

/// <summary>The auras of an entity, as the server lists them.</summary>
public sealed class AuraIconList(Entity? owner)
{
    /// <summary>The server may report the end a little late.</summary>
    const float ExpireGrace = 1;

    public readonly List<AuraIconData> Items = [];
    public Signal Changed { get; } = new();

    static float Now => Host.Current.Clock.Unscaled;

    static AuraIconData Stamp(AuraIconData d)
    {
        d.casterTS ??= "";
        d.by ??= "";
        d.endAt = Now + d.remMs / 1000f;
        return d;
    }

    int IndexOf(string? nam, string? casterTS) => Items.FindIndex(it => it.nam == nam && it.casterTS == (casterTS ?? ""));

    public void Apply(AuraIconData d)
    {
        int at = IndexOf(d.nam, d.casterTS);
        if (at >= 0) Items[at] = Stamp(d);
        else Items.Add(Stamp(d));
        Changed.Raise();
    }

    public void Remove(string? nam, string? casterTS)
    {
        int at = IndexOf(nam, casterTS);
        if (at < 0) return;
        Items.RemoveAt(at);
        Changed.Raise();
    }

    public void Clear() => Replace(null);

    public void Replace(List<AuraIconData>? state)
    {
        if (state is not { Count: > 0 } && Items.Count == 0) return;
        Items.Clear();
        foreach (var d in state ?? []) Items.Add(Stamp(d));
        Changed.Raise();
    }

    /// <summary>Drops auras that should have ended some time ago.</summary>
    public bool Expire(float now)
    {
        bool any = false;
        for (int i = Items.Count - 1; i >= 0; i--)
        {
            if (Items[i].Permanent || now <= Items[i].endAt + ExpireGrace) continue;
            Items.RemoveAt(i);
            any = true;
        }
        if (any) Changed.Raise();
        return any;
    }

    /// <summary>On other players only the auras from this client's player are shown.</summary>
    public bool Visible(AuraIconData d) =>
        owner is not { isPlayer: true, isMainPlayer: false } || Entity.mainPlayer?.TargetString == d.by || DevCloneLive.Owns(owner);

    public void Refresh() => Changed.Raise();
}
