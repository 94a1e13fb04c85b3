using System.Security.Cryptography;
using System.Text;
using Everglow.Engine.Platform;

namespace Everglow.Engine.Graphics;

/// <summary>Pictures from the web that stay on the disk for some time, so that the next run of the game need not load them.</summary>
public sealed class KeptPictures(string folder, TimeSpan lifetime)
{
    readonly FileFolder files = new(folder);

    static string NameOf(string address) => Convert.ToHexStringLower(SHA1.HashData(Encoding.UTF8.GetBytes(address))) + ".img";
    bool IsOld(string name) => files.Written(name) < DateTime.UtcNow - lifetime;

    internal byte[]? Read(string address) => IsOld(NameOf(address)) ? null : files.Read(NameOf(address));

    /// <summary>Keeps a picture, and deletes those that are too old.</summary>
    internal void Write(string address, byte[] file)
    {
        files.Write(NameOf(address), file);
        foreach (string name in files.Names)
            if (IsOld(name)) files.Delete(name);
    }
}
