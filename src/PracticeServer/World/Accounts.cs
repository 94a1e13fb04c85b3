using System.Security.Cryptography;
using System.Text;

namespace Everglow.PracticeServer;

sealed record Account(string Name, Hero Hero)
{
    /// <summary>Proves to the game server that the web sign-in succeeded.</summary>
    public string Token { get; set; } = "";

    /// <summary>The hash of the password; null if the account has none.</summary>
    public byte[]? Seal { get; set; }
}

/// <summary>All accounts since the server started. Any name can sign in; only accounts that were signed up have a password.</summary>
sealed class Accounts(GameWorld world)
{
    const int MostAccounts = 10_000, LongestName = 30;

    readonly byte[] sealing = RandomNumberGenerator.GetBytes(32);

    readonly Dictionary<string, Account> accounts = new(StringComparer.OrdinalIgnoreCase);

    public bool IsFree(string name) => !accounts.ContainsKey(name) && !world.Companions.IsOne(name);

    byte[] Seal(string password) => HMACSHA256.HashData(sealing, Encoding.UTF8.GetBytes(password));

    public bool IsOpenedBy(string name, string password) =>
        !accounts.TryGetValue(name.Trim(), out var account) || account.Seal == null
            || CryptographicOperations.FixedTimeEquals(account.Seal, Seal(password));

    /// <summary>Whether a login from outside the game is one of staff.</summary>
    public bool IsStaff(string name, string password) => HasStaffName(name) && password != "" && IsOpenedBy(name, password);

    /// <summary>Names that begin with "Staff" get staff rights, for trying out the tools.</summary>
    static bool HasStaffName(string name) => name.Trim().StartsWith("Staff", StringComparison.OrdinalIgnoreCase);

    /// <summary>Signs in under a name; returns null if the name is not allowed.</summary>
    public Account? SignIn(string name)
    {
        name = name.Trim();
        if (name.Length is 0 or > LongestName || name.Any(char.IsControl) || name.AsSpan().IndexOfAny('<', '>') >= 0
            || world.Companions.IsOne(name))
            return null;
        if (!accounts.TryGetValue(name, out var account))
        {
            if (accounts.Count >= MostAccounts) return null;
            accounts[name] = account = new Account(name, Newcomer(name));
        }
        account.Token = RandomNumberGenerator.GetHexString(32);
        return account;
    }

    public Account? Find(string name, string token) =>
        accounts.TryGetValue(name, out var account) && account.Token != ""
            && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(account.Token), Encoding.UTF8.GetBytes(token))
            ? account : null;

    /// <summary>The hero of any account, or a companion, also when it is offline.</summary>
    public Hero? Player(int uid) => Everybody.FirstOrDefault(h => h.Uid == uid);
    public Hero? Character(int charID) => Everybody.FirstOrDefault(h => h.CharID == charID);
    IEnumerable<Hero> Everybody => world.Heroes.Values.Concat(accounts.Values.Select(a => a.Hero));

    public Account? Find(int character, string token) => accounts.Values.FirstOrDefault(a => a.Hero.CharID == character) is { } account
        ? Find(account.Name, token) : null;

    /// <summary>Creates a character from the sign-up form.</summary>
    /// <returns>The reason for a failure, or null.</returns>
    public string? Create(string name, IReadOnlyDictionary<string, string> form)
    {
        if (!IsFree(name.Trim())) return "That name is taken.";
        if (form["PP"] == "") return "Please type the same password twice.";
        if (SignIn(name) is not { Hero: var hero } account) return "Nobody can be called that.";

        account.Seal = Seal(form["PP"]);
        hero.IsGuest = form["EE"] == "guest";
        hero.Email = hero.IsGuest ? "" : form["EE"];
        hero.Gender = form["Gender"] == "F" ? "F" : "M";
        hero.Look = world.Data.Start.looks[0].Copy();
        var hairs = world.Data.Hair;
        Wear(hero, hairs.FirstOrDefault(h => h.HairID.ToString() == form["HairID"]) ?? hairs.First(h => h.sGen == hero.Gender));
        foreach (var (field, colour) in new[] { ("ColorHair", "HairColor"), ("ColorSkin", "SkinColor"), ("ColorEye", "EyeColor") })
            if (int.TryParse(form[field], out int value)) hero.Look[colour] = value & 0xFFFFFF;

        // The form numbers the classes: 2 warrior, 3 mage, 4 rogue, 5 healer.
        var job = form["ClassID"] switch
        {
            "3" => ClassItem.Lampwright, "4" => ClassItem.Farlight, "5" => ClassItem.Warmhand, _ => ClassItem.Hearthguard
        };
        Things.PutOn(hero, hero.Things[(int)job], world.Data);
        Arm(hero);
        Balance.Refresh(hero, world.Data);
        return null;
    }

    /// <summary>Upgrades a guest to a full account.</summary>
    /// <returns>The reason for a failure, or null.</returns>
    public string? Upgrade(Account guest, string email, string password)
    {
        if (!guest.Hero.IsGuest) return "This hero has an account already.";
        if (!email.Contains('@')) return "That is no e-mail address.";
        if (password == "") return "An account needs a password.";
        guest.Seal = Seal(password);
        (guest.Hero.IsGuest, guest.Hero.Email) = (false, email);
        return null;
    }

    public static void Wear(Hero hero, Hair hair)
    {
        hero.Look["HairID"] = hair.HairID;
        hero.Look["HairName"] = hair.sFile;
        hero.Look["HairBundle"] = hair.bundle;
        hero.Look["HairPrefab"] = "HelmGO";
    }

    /// <summary>Gives a new hero the weapon of the class and removes those of others.</summary>
    void Arm(Hero hero)
    {
        foreach (var job in world.Data.Classes.Values) hero.Things.Remove(job.weapon);
        Things.Own(world, hero, Balance.Class(hero, world.Data).weapon, 1).Equipped = true;
    }

    Hero Newcomer(string name)
    {
        var (data, start) = (world.Data, world.Data.Start);
        var look = start.looks[accounts.Count % start.looks.Length];
        var hair = data.Hair.First(h => h.HairID == look.HairID);
        var hero = new Hero(world.NextNumber(), name)
        {
            Access = HasStaffName(name) ? Access.Developer : Access.Everyone, Gender = hair.sGen,
            Look = look.Copy(),
            Level = start.Level, Gold = start.Gold, Coins = start.Coins, Dust = start.Dust, UpgradeDays = start.UpgradeDays
        };
        Wear(hero, hair);
        foreach (int id in start.classItems) Things.Own(world, hero, id, 0);
        foreach (var (id, quantity) in start.items) Things.Own(world, hero, id, quantity);
        foreach (int id in start.equipped) hero.Things[id].Equipped = true;
        Arm(hero);
        Balance.Refresh(hero, data);
        (hero.HP, hero.RP) = (hero.Stats.MaxHP, hero.Stats.MaxRP);
        return hero;
    }
}
