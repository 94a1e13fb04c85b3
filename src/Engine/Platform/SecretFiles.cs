using System.Security.Cryptography;
using System.Text;
using Everglow.Engine.Core;

namespace Everglow.Engine.Platform;

/// <summary>A file for each secret, in a folder that only this user can read. Windows also encrypts them for him.</summary>
sealed class SecretFiles : ISecrets
{
    static FileFolder Files => new FileFolder(Folders.Data).Folder("secrets");

    /// <summary>Names contain addresses, which no file can be called.</summary>
    static string FileOf(string name) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(name)));

    public bool Lasts => true;

    public string? Read(string name)
    {
        try
        {
            if (Files.Load(FileOf(name)) is not { } kept) return null;
            return Encoding.UTF8.GetString(
                OperatingSystem.IsWindows() ? ProtectedData.Unprotect(kept, null, DataProtectionScope.CurrentUser) : kept);
        }
        catch (Exception error) when (IsRefusal(error))
        {
            Log.Warning($"what was kept for a sign-in cannot be read, perhaps because another user kept it: {error.Message}");
            return null;
        }
    }

    public bool Write(string name, string value)
    {
        string file = FileOf(name);
        try
        {
            if (value == "")
            {
                if (Files.Has(file)) File.Delete(Path.Combine(Files.Path, file));
                return true;
            }
            byte[] secret = Encoding.UTF8.GetBytes(value);
            if (OperatingSystem.IsWindows()) secret = ProtectedData.Protect(secret, null, DataProtectionScope.CurrentUser);
            else Directory.CreateDirectory(Files.Path, Folders.Owner);
            Files.Save(file, secret);
            return true;
        }
        catch (Exception error) when (IsRefusal(error))
        {
            Log.Warning($"a secret cannot be kept: {error.Message}");
            return false;
        }
    }

    static bool IsRefusal(Exception error) => error is IOException or UnauthorizedAccessException or CryptographicException;
}
