namespace Everglow.PracticeServer;

/// <summary>One use of a skill, with its progress through the steps of a phase.</summary>
sealed class Cast(int slot, SkillRules skill, SkillPhase? phase, string target)
{
    public int Slot => slot;
    public SkillRules Skill => skill;
    public SkillPhase? Phase => phase;
    public int Cost => (int?)phase?.Header["Cost"] ?? 0;

    /// <summary>The steps that are still to come.</summary>
    public Queue<SkillStep> Steps { get; set; } = new(phase?.Steps ?? []);
    public string Target { get; set; } = target;

    /// <summary>The targets that the client reported; before it was asked, the one that the player has selected.</summary>
    public List<string> Answered { get; set; } = target == "" ? [] : [target];

    /// <summary>The targets of its last hit, separated by commas.</summary>
    public string Struck { get; set; } = "";

    /// <summary>Whether the target was out of range when the client was asked.</summary>
    public bool Far { get; set; }

    /// <summary>How long the key was held, as a share of the longest time.</summary>
    public float Held { get; set; }

    /// <summary>The number of its last attack message.</summary>
    public int Number { get; set; }

    /// <summary>The last question to the client.</summary>
    public Question? Question { get; set; }

    /// <summary>Whether the client knows that the skill has been used.</summary>
    public bool IsTold { get; set; }
}

/// <summary>The state of a player's skills.</summary>
sealed class SkillBook
{
    public Dictionary<int, long> ReadyAt { get; } = [];
    public Dictionary<string, Cast> Waiting { get; } = [];

    /// <summary>For slots whose next press is not the first: which one it is, and until when.</summary>
    public Dictionary<int, (int Index, long Until)> Presses { get; } = [];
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

    /// <summary>Every skill is ready again, as clients show it when they get new ones.</summary>
    public void Renew()
    {
        ReadyAt.Clear();
        Presses.Clear();
        Charges.Clear();
    }

    public void Forget()
    {
        Interrupt();
        Renew();
        Shape = null;
    }
}
