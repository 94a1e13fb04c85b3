using System.Security.Cryptography;
using System.Text;

namespace Everglow.PracticeServer;

/// <summary>What is known of a password: a hash that is slow to make, so that nobody finds the password by trying.</summary>
/// <remarks>Never use it on the world's thread.</remarks>
sealed class Password(byte[] salt, byte[] hash, int rounds)
{
    const int Enough = 210_000, Length = 32;

    static readonly byte[] sealing = RandomNumberGenerator.GetBytes(Length);

    /// <summary>However many passwords somebody tries, half of the processors are left for everything else.</summary>
    static readonly SemaphoreSlim turns = new(Math.Max(1, Environment.ProcessorCount / 2));

    /// <summary>A quick hash of the password once it is known; it never leaves this process.</summary>
    byte[]? known;

    [Kept] public byte[] Salt => salt;
    [Kept] public byte[] Hash => hash;
    [Kept] public int Rounds => rounds;

    public static async Task<Password> Of(string password)
    {
        byte[] salt = RandomNumberGenerator.GetBytes(16);
        return new(salt, await Slow(password, salt, Enough), Enough) { known = Quick(password) };
    }

    public async Task<bool> Is(string password)
    {
        byte[] quick = Quick(password);
        if (known is { } right && CryptographicOperations.FixedTimeEquals(right, quick)) return true;
        byte[] tried = await Slow(password, salt, rounds);
        if (!CryptographicOperations.FixedTimeEquals(hash, tried)) return false;
        known = quick;
        return true;
    }

    static async Task<byte[]> Slow(string password, byte[] salt, int rounds)
    {
        await turns.WaitAsync();
        try { return Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA512, Length); }
        finally { turns.Release(); }
    }

    static byte[] Quick(string password) => HMACSHA256.HashData(sealing, Encoding.UTF8.GetBytes(password));
}
