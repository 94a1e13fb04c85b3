namespace Everglow.PracticeServer;

/// <summary>One use of a skill on its way through the steps of a phase, such as its 'press'.</summary>
sealed class Cast(int slot, SkillRules skill, SkillStep[]? steps, string target)
{
    public int Slot => slot;
    public SkillRules Skill => skill;
    public SkillStep[] Steps { get; } = steps ?? [];
    public int Next { get; set; }
    public string Target { get; set; } = target;

    /// <summary>Whom the client says were in the box or in range.</summary>
    public List<string> Answered { get; set; } = [];

    /// <summary>The target stood far away when the client was asked.</summary>
    public bool Far { get; set; }

    /// <summary>How much of the longest hold the key was down, from 0 to 1.</summary>
    public float Held { get; set; }

    /// <summary>The number of its last message.</summary>
    public int Number { get; set; }

    /// <summary>What the client was asked last.</summary>
    public string Question { get; set; } = "";
}

/// <summary>Where a player's skills stand.</summary>
sealed class SkillBook
{
    public Dictionary<int, long> ReadyAt { get; } = [];
    public Dictionary<string, Cast> Waiting { get; } = [];
    public Dictionary<int, long> AgainUntil { get; } = [];
    public Dictionary<int, (int Left, long Next)> Charges { get; } = [];

    /// <summary>The skill whose key is down, and since when.</summary>
    public (Cast Cast, long Since)? Held { get; set; }

    /// <summary>A zone on the ground that keeps hitting.</summary>
    public (Cast Cast, long Until, long Next)? Zone { get; set; }

    /// <summary>The skill that gave the player another shape.</summary>
    public Cast? Shape { get; set; }

    public long NextStreamHit { get; set; }

    /// <summary>Drops what runs; cooldowns stay.</summary>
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
