using System.Security.Cryptography;
using System.Text;
using Everglow.Engine.Platform;

namespace Everglow.Core;

/// <summary>What the game remembers of one server, such as the player's login. On another one it knows nothing of that.</summary>
public static class ServerStore
{
    /// <summary>No address looks like this, so no other server can take it.</summary>
    const string OwnName = "own world";

    /// <summary>How many names may be alike up to the first '_'. Maps name their races, and could fill the disk.</summary>
    const int MostAlike = 500;

    /// <summary>What earlier games have stored of logins, without the server.</summary>
    static readonly string[] formerTexts = ["login_user", "guest_user", "DLogin", "AdminWebSiteURL"],
        formerSecrets = ["login_pass", "guest_pass", "DPassword"];

    /// <summary>What is remembered only until the game ends, by its stored name.</summary>
    static readonly Dictionary<string, string> texts = [], secrets = [];

    /// <summary>The base address of the world inside the game. It has another port at each start, and is still the same server.</summary>
    public static string? OwnWorld { get; set; }

    /// <summary>Whether the world inside the game is there again after the next start; null until it has said so.</summary>
    /// <remarks>If it is not, what is remembered of it goes with it, and leaves alone what belongs to the one that stays.</remarks>
    public static bool? OwnWorldStays
    {
        get;
        set
        {
            field = value;
            if (value != true) return;
            foreach (var (name, text) in texts) Keep(name, text);
            texts.Clear();
            if (Store.Obstacle != null) return;
            foreach (var (name, secret) in secrets) Secrets.Current.Write(name, secret);
            secrets.Clear();
        }
    } = true;

    static bool IsOwnWorld => OwnWorld != null && Main.WebApiURL.StartsWith(OwnWorld, StringComparison.Ordinal);

    /// <summary>One name for the server that the game sends its forms to.</summary>
    public static string Server => IsOwnWorld ? OwnName : NameOf(Main.WebApiURL);

    /// <summary>What the names of its files end with; nothing for the world inside the game, which has had files for longer.</summary>
    public static string FileMark =>
        IsOwnWorld ? "" : "-" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Server)))[..16];

    /// <summary>The same for all ways to write an address. Upper and lower case count only behind the host.</summary>
    public static string NameOf(string address) =>
        Http.IsAddress(address, out var it) ? $"{it.Scheme}://{it.IdnHost}:{it.Port}{it.PathAndQuery.TrimEnd('/')}" : address;

    static string Name(string key) => $"{key}@{Server}";

    /// <summary>The name under which a value of this server is stored.</summary>
    /// <remarks>What earlier games have stored for all servers belongs to the first one that is asked for it.</remarks>
    public static string KeyOf(string key)
    {
        string own = Name(key);
        if (Array.IndexOf(formerTexts, key) >= 0 || Store.GetText(key) is not { } former) return own;
        if (!Store.Has(own)) Store.SetText(own, former);
        Store.Delete(key);
        return own;
    }

    /// <summary>Whether this server, and what is remembered of it, may be gone when the game ends.</summary>
    public static bool Passes => IsOwnWorld && OwnWorldStays != true;

    public static string GetText(string key)
    {
        string name = KeyOf(key);
        return texts.GetValueOrDefault(name) ?? Store.GetText(name) ?? "";
    }

    public static void SetText(string key, string value)
    {
        string name = KeyOf(key);
        if (Passes) texts[name] = value;
        else if (Store.Has(name) || Store.Count(key.Split('_')[0], "@" + Server) < MostAlike) Keep(name, value);
    }

    static void Keep(string name, string value)
    {
        if (value == "") Store.Delete(name);
        else Store.SetText(name, value);
    }

    public static string GetSecret(string key) => secrets.GetValueOrDefault(Name(key)) ?? Secrets.Current.Read(Name(key)) ?? "";

    /// <returns>Whether it could be kept. It stands in no plain file and in no log.</returns>
    public static bool SetSecret(string key, string value)
    {
        // A password must not outlive the name that it belongs to, and take the place of another one's.
        if (!Passes && Store.Obstacle == null) return Secrets.Current.Write(Name(key), value);
        secrets[Name(key)] = value;
        return true;
    }

    /// <summary>The password that the game has made for a guest; nothing if he is no guest of this machine.</summary>
    public static string GuestKey(string hero) => Secrets.Made.Read(GuestName(hero)) ?? "";

    /// <returns>Whether it is there again after the next start. Otherwise the hero is lost with it.</returns>
    /// <remarks>In a world that passes the same name is another hero, and its guests need none.</remarks>
    public static bool KeepGuestKey(string hero, string key) => Passes || Secrets.Made.Write(GuestName(hero), key);

    static string GuestName(string hero) => Name("guest_pass " + hero.Trim().ToLowerInvariant());

    /// <summary>Forgets the logins of earlier games, because nobody knows which server they are for.</summary>
    public static void ForgetOthers()
    {
        if (!Array.Exists(formerTexts, Store.Has)) return;
        // A keyring that stays locked is asked again at the next start.
        if (!Array.TrueForAll(formerSecrets, static key => Secrets.Current.Write(key, ""))) return;
        foreach (string key in formerTexts) Store.Delete(key);
    }
}
