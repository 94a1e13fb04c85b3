using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.World;

/// <summary>A monster's attack whose outcome a client will report.</summary>
sealed class PendingAttack(string node, JToken step, long until)
{
    /// <summary>The name the client reports it by.</summary>
    public string Node => node;

    public JToken Step => step;
    public long Until => until;
    /// <summary>Goes on once the client has told where the target stands; null for what is reported later.</summary>
    public Action<float, float>? Answered { get; set; }

    public HashSet<Hero> Inside { get; } = [];
    public Dictionary<Hero, long> Next { get; } = [];
}
