using Everglow.Entities;

namespace Everglow.World;

public sealed class ResponseCloneState : Response
{
    public int max;
    public bool live;
    public List<DevCloneInfo>? clones;
    public List<DevCloneClass>? classes;

    public ResponseCloneState() => Cmd = "cloneState";

    /// <summary>The last received classes; most messages leave them out.</summary>
    public static List<DevCloneClass>? LastClasses { get; private set; }
    [field: PerVisit] public static ResponseCloneState? Latest { get; private set; }
    public static Signal<ResponseCloneState> Told { get; } = new();

    public override void Execute()
    {
        if (Entity.mainPlayer?.hasAccess(Access.Developer) != true) return;
        LastClasses = classes ?? LastClasses;
        Latest = this;
        DevCloneLive.Apply(live ? clones?.Select(static clone => clone.uid) ?? [] : []);
        Told.Raise(this);
    }
}

/// <summary>A copy of a character that staff use for tests of combat.</summary>
public sealed class DevCloneInfo
{
    public int n;
    public int uid;
    public string? name = "";
    public int classId;
    public string? className = "";
    public int rank;
    public string? move = "";
    public string? combat = "";
    public int[]? slots;
    public string? target = "";
    public int targetN;
    public bool party;
    public bool respawn;
    public bool dead;
    public int hp;
    public int hpMax;
    public int rp;
    public int rpMax;
    public int[]? skillSlots;
    public List<DevCloneAura>? auras;
    public List<DevCloneCd>? cds;
}

public sealed class DevCloneAura
{
    public string? name = "";
    public int stacks = 1;
    public int msLeft = -1;
    public string? icon = "";
    public bool hidden;
}

public sealed class DevCloneCd
{
    public int slot;
    public int msLeft = -1;
}

public sealed class DevCloneClass
{
    public int id;
    public string? name = "";
}
