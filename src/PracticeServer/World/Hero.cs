namespace Everglow.PracticeServer;

/// <summary>The state of an entity; the numbers are those of the protocol.</summary>
enum Condition { Dead, Alive, Combat }

/// <summary>A player, or a companion that the server controls.</summary>
sealed class Hero(int uid, string name)
{
    public const int FirstCharacter = 70_000;

    public int Uid => uid;
    /// <summary>The number of the character, which is not the player's. Statues, titles and proofs name the character.</summary>
    public int CharID => uid + FirstCharacter;
    public string Name => name;
    public string Target => $"p:{uid}";
    public GameConnection? Line { get; set; }
    public bool IsCompanion { get; init; }
    /// <summary>Whether a double stands in for this companion.</summary>
    public bool IsDueling { get; set; }

    /// <summary>Whether the account was signed up without an e-mail address and not upgraded since.</summary>
    [Kept] public bool IsGuest { get; set; }
    [Kept] public string Email { get; set; } = "";

    /// <summary>Whether the hero has been in the world before; after that, the sixth slot is the player's own choice.</summary>
    [Kept] public bool HasArrived { get; set; }

    /// <summary>Whether he was welcomed by the companions.</summary>
    [Kept] public bool IsGreeted { get; set; }

    [Kept] public int Access { get; set; }
    /// <summary>Changes to pads that are about to be made together.</summary>
    public List<PadEdit> PadEdits { get; } = [];
    /// <summary>When he has been told of the pads last.</summary>
    public long SawPads { get; set; }
    /// <summary>Whether the map loads again for him once his fight is over.</summary>
    public bool AwaitsMap { get; set; }
    [Kept] public string Gender { get; set; } = "M";
    [Kept] public JObject Look { get; set; } = [];
    [Kept] public string Title { get; set; } = "";
    [Kept] public int Portrait { get; set; }
    [Kept] public Dictionary<string, bool> Preferences { get; } = new()
    {
        ["ShowHelm"] = true, ["ShowCloak"] = true, ["ShowPet"] = true, ["ShowOtherCloaks"] = true, ["ShowOtherPets"] = true,
        ["Goto"] = true, ["Friend"] = true, ["Party"] = true, ["Guild"] = true, ["Whisper"] = true, ["Duel"] = true
    };

    public Area? Area { get; set; }
    public string Frame { get; set; } = "Enter";
    public string Pad { get; set; } = "Spawn";

    /// <summary>The cell that the hero has left last, and when.</summary>
    public string LeftFrame { get; set; } = "";
    public long LeftAt { get; set; }

    /// <summary>Where the hero has last arrived, the houses of others aside. Who comes back goes on there.</summary>
    [Kept] public (string Map, string Frame, string Pad)? Stood { get; set; }

    /// <summary>Which way the next dungeon has that he opens: another one than he has seen last.</summary>
    [Kept] public int NextWay { get; set; }

    /// <summary>When the connection ended; 0 while he plays.</summary>
    [Kept] public long LostAt { get; set; }
    /// <summary>Where he was then.</summary>
    public Area? LostArea { get; set; }
    /// <summary>The number of his party, or of the one that ended with a connection. By it those find each other who come back soon.</summary>
    [Kept] public int PartyID { get => Party is { HasBegun: true } party ? party.ID : field; set; }
    public float X { get; set; }
    public float Y { get; set; }
    public float DirectionX { get; set; }
    public float DirectionY { get; set; }
    public int Facing { get; set; } = 1;

    /// <summary>The emote that he goes on with, such as a dance, and since when. He ends it when he walks or fights.</summary>
    public (string Name, long At)? Pose { get; set; }

    /// <summary>When the hero last started to run towards an enemy; and whether it still does.</summary>
    public long RushedAt { get; set; } = -100_000;
    public bool Rushes { get; set; }

    /// <summary>When he began the race that he is in.</summary>
    public long? RaceAt { get; set; }

    /// <summary>The target of the hero's last skill that had one.</summary>
    public string Aim { get; set; } = "";

    /// <summary>Whether the client has finished loading the cell and handles its messages.</summary>
    public bool Settled { get; set; }
    /// <summary>Whether his map still loads, and his place there is kept free.</summary>
    public bool IsPlaced { get; set; }

    /// <summary>Training: skills cost nothing, and nobody dies.</summary>
    public bool Spars { get; set; }

    [Kept] public int Level { get; set; } = 1;
    [Kept] public int Exp { get; set; }
    [Kept] public int Gold { get; set; }
    [Kept] public int Coins { get; set; }
    [Kept] public int Dust { get; set; }
    [Kept] public int UpgradeDays { get; set; }
    public int HP { get; set; }
    public float RP { get; set; }
    public Condition Condition { get; set; } = Condition.Alive;
    public int PvpTeam { get; set; }
    public long LastFight { get; set; } = -100_000;
    /// <summary>When he last attacked somebody.</summary>
    public long LastBlow { get; set; } = -100_000;
    public long LastStep { get; set; } = -100_000;
    public Stats Stats { get; set; } = new();
    public List<Aura> Auras { get; } = [];
    /// <summary>Whether monsters do not see him.</summary>
    public bool IsHidden => Auras.Exists(aura => aura.Rules.Hides);
    /// <summary>The health that auras will still give, as clients know it.</summary>
    public int PendingHP { get; set; }

    /// <summary>The monster that the player is transformed into, as sent to clients; empty for the player's own look.</summary>
    public JObject Shape { get; set; } = [];

    /// <summary>The opacity that auras give the player, by aura.</summary>
    public Dictionary<string, float> Opacity { get; } = [];

    [Kept] public Dictionary<int, Thing> Things { get; } = [];
    [Kept] public Dictionary<int, Gem> Gems { get; } = [];
    [Kept] public Dictionary<int, (Thing? Thing, Gem? Gem)> Loot { get; } = [];
    [Kept] public QuestBook Quests { get; } = new();
    [Kept] public Dictionary<int, int> TaskCounts { get; } = [];
    [Kept] public HashSet<int> TasksClaimed { get; } = [];

    /// <summary>The day on which his tasks were last looked at.</summary>
    [Kept] public DateTime TasksAt { get; set; }
    [Kept] public Dictionary<string, int> Achievements { get; } = [];
    [Kept] public Dictionary<string, int> Counts { get; } = [];

    /// <summary>The furniture of each of his houses by cell.</summary>
    [Kept] public Dictionary<string, Dictionary<string, JArray>> Furniture { get; } = [];

    /// <summary>The house that he lives in.</summary>
    [Kept] public int HouseItem { get; set; } = -1;

    /// <summary>The classes that have given him their weapon.</summary>
    [Kept] public HashSet<int> ArmedAs { get; } = [];

    [Kept] public HashSet<int> Friends { get; } = [];

    /// <summary>Players whose friend requests wait for an answer.</summary>
    [Kept] public HashSet<int> FriendAsks { get; } = [];

    public Party? Party { get; set; }
    /// <summary>The health and energy that the party was told last.</summary>
    public (int HP, int RP)? Shared { get; set; }
    public Guild? Guild { get; set; }
    [Kept] public long NextStatue { get; set; }
    [Kept] public int Presents { get; set; }
    [Kept] public DateTime LastPresent { get; set; }
    public SkillBook Skills { get; } = new();

    public bool IsStaff => Access >= PracticeServer.Access.Staff;

    public Thing? Wears(EquipSpot spot, WorldData data) => Things.Values.FirstOrDefault(t => t.Equipped
        && data.Items[t.ID].EquipSpot == spot);

    public void Send(JObject message) => Line?.Send(message);
}

/// <summary>The stats that result from equipment and level.</summary>
sealed record Stats
{
    public int STR { get; init; }
    public int END { get; init; }
    public int DEX { get; init; }
    public int INT { get; init; }
    public int WIS { get; init; }
    public int LUK { get; init; }
    public int MaxHP { get; init; } = 250;
    public int MaxRP { get; init; } = 100;
    public float RPPerSecond { get; init; } = 5;
    public float Damage { get; init; } = 13;
    public float Wild { get; init; } = 0.1f;

    /// <summary>The bonus of the class's main stat to every hit, as a share.</summary>
    public float Bonus { get; init; }

    public float Healing { get; init; } = 1;
    public float Luck { get; init; } = 0.05f;
    /// <summary>How fast the hero is on foot.</summary>
    public float Pace { get; init; } = 1;
    /// <summary>How often a hit lands, and how often the hero steps aside.</summary>
    public float Hit => 0.95f;
    public float Evasion => 0.05f;
}

/// <summary>An effect that lasts for a while.</summary>
sealed record Aura(string Name, string Icon, string Caster, int TotalMs, long Ends, AuraRules Rules);

/// <param name="HurtPerSecond">In hits of the caster.</param>
/// <param name="Force">The share of their strength that the hits of a monster keep.</param>
/// <param name="Harm">The share of each hit that a player feels.</param>
/// <param name="Hides">Whether monsters do not see the player.</param>
sealed record AuraRules(string Name, string Icon, int TotalMs, float? HealPerSecond, float? HurtPerSecond, float? Speed, float? Force,
    float? Harm, bool Stuns, bool Hides, bool EndsWhenHit);
