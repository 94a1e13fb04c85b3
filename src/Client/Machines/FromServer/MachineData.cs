using Everglow.Audio;
using Everglow.Story;
using Everglow.Ui;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Machines;

public enum InteractionType { CLICK, COLLIDE }

/// <summary>What a machine from the server asks and does.</summary>
public sealed class MachineData
{
    /// <summary>Whether it is removed once it has done everything.</summary>
    public bool KillOnComplete;
    public InteractionType interactionType;
    public List<RequirementData> Requirements = [];
    [JsonIgnore] public List<MAction> Actions { get; private set; } = [];

    /// <summary>Reads the JSON; actions of unknown kinds are left out.</summary>
    public static MachineData? Create(string json)
    {
        try
        {
            var text = JObject.Parse(json);
            var data = text.ToObject<MachineData>()!;
            foreach (var entry in text["Actions"] as JArray ?? []) if (MAction.Read(entry) is { } action) data.Actions.Add(action);
            return data;
        }
        catch (JsonException error)
        {
            Log.Error($"a machine of the server cannot be read: {error.Message}");
            return null;
        }
    }
}

/// <summary>One thing that a machine from the server does.</summary>
public abstract class MAction
{
    public string Message = "";
    /// <summary>The name of a sound of the game.</summary>
    public string SFX = "";

    public virtual bool ActionComplete => true;
    public abstract void Execute();

    /// <summary>Makes an action of one of the known kinds: a text from outside must not choose any other class.</summary>
    internal static MAction? Read(JToken entry)
    {
        string kind = ((string?)entry["$type"] ?? "").Split(',')[0].Split('.')[^1];
        switch (kind)
        {
            case nameof(MANotify): return entry.ToObject<MANotify>();
            case nameof(MAKillMonsters): return entry.ToObject<MAKillMonsters>();
            default:
                Log.Warning($"a machine of the server wants '{kind}', which is unknown");
                return null;
        }
    }
}

public sealed class MANotify : MAction
{
    public MANotify() => Message = "This is a Machine Action.";

    public override void Execute()
    {
        if (UINotify.Show(Message, 3)) AudioManager.Play(SFX);
    }
}

public sealed class MAKillMonsters : MAction
{
    public string FailMessage = "You haven't slain enough foes!";
    public int TotalKills, currentKills;

    public MAKillMonsters() => Message = "Great job!";

    public override bool ActionComplete => currentKills >= TotalKills;
    /// <summary>Its sound tells that the notice has changed before the player's eyes.</summary>
    public override void Execute()
    {
        if (UINotify.Update(Progress(Message, FailMessage, TotalKills - currentKills))) AudioManager.Play(SFX);
    }

    /// <summary>What the player is told while enough monsters are dead, or some are left; "@remaining" stands for how many.</summary>
    internal static string Progress(string done, string notYet, int left) =>
        left <= 0 ? done : notYet.Replace("@remaining", left.ToString());
}
