namespace Everglow.PracticeServer;

/// <summary>An account. Its hero is only made when somebody asks for him, so that many accounts cost little.</summary>
sealed class Account
{
    /// <summary>What was under way when a player left can reach him for so long.</summary>
    const int Settling = 60_000;

    readonly GameWorld world;
    StoredAccount stored;
    Hero? hero;
    bool wasAsked;

    /// <summary>A new one.</summary>
    public Account(GameWorld world, Hero hero)
    {
        (this.world, this.hero, wasAsked) = (world, hero, true);
        stored = new(hero.Name, hero.Uid, null, new JRaw("{}"));
    }

    public Account(GameWorld world, StoredAccount stored) => (this.world, this.stored, Password) = (world, stored, stored.Password);

    public string Name => stored.Name;
    public int Uid => stored.Uid;

    /// <summary>Proves to the game server that the web sign-in succeeded.</summary>
    public string Token { get; set; } = "";

    /// <summary>Null if the account has none.</summary>
    public Password? Password { get; set; }

    public Hero Hero
    {
        get
        {
            wasAsked = true;
            return hero ??= Returning.Read(world, stored);
        }
    }

    /// <summary>The account as it is now; the same record for as long as nothing changes.</summary>
    public StoredAccount Store()
    {
        if (hero == null || !wasAsked && hero.Line == null && WorldClock.Now - hero.LostAt > Settling) return stored;
        wasAsked = false;
        string text = KeptRecords.Write(hero);
        if (Password != stored.Password || text != (string?)stored.Hero) stored = new(Name, Uid, Password, new JRaw(text));
        return stored;
    }
}
