namespace Everglow.PracticeServer;

/// <summary>One use of a skill, with its progress through the steps of a phase such as 'press'.</summary>
sealed class Cast(int slot, SkillRules skill, SkillStep[]? steps, string target)
{
    public int Slot => slot;
    public SkillRules Skill => skill;
    public SkillStep[] Steps { get; } = steps ?? [];
    public int Next { get; set; }
    public string Target { get; set; } = target;

    /// <summary>The targets that the client reported.</summary>
    public List<string> Answered { get; set; } = [];

    /// <summary>The targets of its last hit, separated by commas.</summary>
    public string Struck { get; set; } = "";

    /// <summary>Whether the target was out of range when the client was asked.</summary>
    public bool Far { get; set; }

    /// <summary>How long the key was held, as a share of the longest time.</summary>
    public float Held { get; set; }

    /// <summary>The number of its last attack message.</summary>
    public int Number { get; set; }

    /// <summary>The last question to the client.</summary>
    public string Question { get; set; } = "";
}

/// <summary>The state of a player's skills.</summary>
sealed class SkillBook
{
    public Dictionary<int, long> ReadyAt { get; } = [];
    public Dictionary<string, Cast> Waiting { get; } = [];
    public Dictionary<int, long> AgainUntil { get; } = [];
    public Dictionary<int, (int Left, long Next)> Charges { get; } = [];

    /// <summary>The skill whose key is held, and since when.</summary>
    public (Cast Cast, long Since)? Held { get; set; }

    /// <summary>An area on the ground that hits repeatedly.</summary>
    public (Cast Cast, long Until, long Next)? Zone { get; set; }

    /// <summary>The skill that changed the player's form.</summary>
    public Cast? Shape { get; set; }

    public long NextStreamHit { get; set; }

    /// <summary>Ends running skills; cooldowns continue.</summary>
    public void Interrupt()
    {
        Waiting.Clear();
        (Held, Zone) = (null, null);
    }

    public void Forget()
    {
        Interrupt();
        ReadyAt.Clear();
        AgainUntil.Clear();
        Charges.Clear();
        Shape = null;
    }
}
