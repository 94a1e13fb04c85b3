using System.Security.Cryptography;
using System.Text;

namespace Everglow.PracticeServer;

/// <summary>All accounts. Any name can sign in; only accounts that were signed up have a password.</summary>
/// <param name="knowsGuests">Whether guests need none.</param>
sealed class Accounts(GameWorld world, bool knowsGuests)
{
    const int MostAccounts = 10_000, LongestName = 30;

    readonly Dictionary<string, Account> accounts = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<int, Account> byUid = [];

    public StoredAccount[] Store() => [.. accounts.Values.Select(account => account.Store())];

    public void Read(StoredAccount[] all)
    {
        foreach (var stored in all) Add(new Account(world, stored));
    }

    Account Add(Account account) => accounts[account.Name] = byUid[account.Uid] = account;

    public bool IsFree(string name) => !accounts.ContainsKey(name) && !world.Companions.IsOne(name);

    /// <summary>Compares a password, which takes long, beside the world's thread, and then goes on there.</summary>
    /// <param name="then">Gets whether the password opens the account of that name. Who never signed up needs none.</param>
    public async Task<T> Try<T>(string name, string password, Func<bool, T> then)
    {
        while (true)
        {
            var wanted = await world.Clock.Ask(() => PasswordOf(name));
            bool opens = wanted == null || await wanted.Is(password);
            // Meanwhile somebody may have signed up under that name.
            var (isSame, answer) = await world.Clock.Ask(() => PasswordOf(name) == wanted ? (true, then(opens)) : (false, default(T)));
            if (isSame) return answer!;
        }
    }

    Password? PasswordOf(string name) => accounts.GetValueOrDefault(name.Trim())?.Password;

    /// <summary>Whether somebody from outside the game who has the right password is one of staff.</summary>
    public static bool IsStaff(string name, string password) => HasStaffName(name) && password != "";

    /// <summary>Names that begin with "Staff" get staff rights, for trying out the tools.</summary>
    static bool HasStaffName(string name) => name.Trim().StartsWith("Staff", StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether a hero could have that name. Others read it, so it cannot be an address.</summary>
    public static bool IsName(string name) =>
        name.Length is > 0 and <= LongestName && name.Any(char.IsLetterOrDigit)
            && name.All(static letter => char.IsLetterOrDigit(letter) || letter is ' ' or '-' or '\'' or '_');

    /// <summary>Signs in under a name; returns null if the name is not allowed.</summary>
    public Account? SignIn(string name)
    {
        name = name.Trim();
        if (world.Companions.IsOne(name)) return null;
        if (!accounts.TryGetValue(name, out var account))
        {
            if (accounts.Count >= MostAccounts || !IsName(name)) return null;
            account = Add(new Account(world, Newcomer(name)));
        }
        account.Token = RandomNumberGenerator.GetHexString(32);
        return account;
    }

    public Account? Find(string name, string token) =>
        accounts.TryGetValue(name, out var account) && account.Token != ""
            && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(account.Token), Encoding.UTF8.GetBytes(token))
            ? account : null;

    /// <summary>The hero of any account, or a companion, also when it is offline.</summary>
    public Hero? Player(int uid) => byUid.TryGetValue(uid, out var account) ? account.Hero : world.Find(uid);
    public Hero? Character(int charID) => Player(charID - Hero.FirstCharacter);
    public bool Has(int uid) => byUid.ContainsKey(uid);

    public Account? Find(int character, string token) =>
        byUid.TryGetValue(character - Hero.FirstCharacter, out var account) ? Find(account.Name, token) : null;

    /// <summary>Creates a character from the sign-up form.</summary>
    /// <returns>The reason for a failure, or null.</returns>
    public string? Create(string name, Password password, IReadOnlyDictionary<string, string> form)
    {
        if (name.Trim() == "") return "Please type a name.";
        if (!IsFree(name.Trim())) return "That name is taken.";
        if (form["PP"] == "") return "Please type the same password twice.";
        if (SignIn(name) is not { Hero: var hero } account) return "Nobody can be called that.";

        hero.IsGuest = form["EE"] == "guest";
        account.Password = hero.IsGuest && knowsGuests ? null : password;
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
        hero.RP = hero.Stats.MaxRP;
        return null;
    }

    /// <summary>Upgrades a guest to a full account.</summary>
    /// <returns>The reason for a failure, or null.</returns>
    public string? Upgrade(Account guest, string email, Password? password)
    {
        if (!guest.Hero.IsGuest) return "This hero has an account already.";
        if (!email.Contains('@')) return "That is no e-mail address.";
        if (password == null) return "An account needs a password.";
        guest.Password = password;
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
