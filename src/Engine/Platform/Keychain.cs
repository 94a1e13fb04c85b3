using System.Runtime.InteropServices;
using System.Text;

namespace Everglow.Engine.Platform;

/// <summary>The keychain of macOS.</summary>
sealed unsafe class Keychain : ISecrets
{
    const string Security = "/System/Library/Frameworks/Security.framework/Security";
    const string Foundation = "/System/Library/Frameworks/CoreFoundation.framework/CoreFoundation";
    const int Done = 0, NotFound = -25300;

    static readonly byte[] service = "Everglow"u8.ToArray();

    /// <summary>The keychain, or null where it cannot be used.</summary>
    public static Keychain? Open()
    {
        try
        {
            // The game must not freeze behind a question of the system: what would need one fails.
            SecKeychainSetUserInteractionAllowed(0);
            return Find("") is Done or NotFound ? new() : null;
        }
        catch (TypeLoadException) { return null; }          // the system no longer has these functions
    }

    public bool Lasts => true;

    public string? Read(string name)
    {
        int length;
        nint text;
        if (Find(name, &length, &text) != Done) return null;
        string value = Marshal.PtrToStringUTF8(text, length);
        SecKeychainItemFreeContent(0, text);
        return value;
    }

    public bool Write(string name, string value)
    {
        nint item;
        int result = Find(name, item: &item);
        if (result == Done)
        {
            result = SecKeychainItemDelete(item);
            CFRelease(item);
        }
        if (value == "") return result is Done or NotFound;
        byte[] account = Encoding.UTF8.GetBytes(name), secret = Encoding.UTF8.GetBytes(value);
        return SecKeychainAddGenericPassword(0, service.Length, service, account.Length, account, secret.Length, secret, null) == Done;
    }

    static int Find(string name, int* length = null, nint* text = null, nint* item = null)
    {
        byte[] account = Encoding.UTF8.GetBytes(name);
        return SecKeychainFindGenericPassword(0, service.Length, service, account.Length, account, length, text, item);
    }

    [DllImport(Security)] static extern int SecKeychainSetUserInteractionAllowed(byte isAllowed);
    [DllImport(Security)]
    static extern int SecKeychainFindGenericPassword(nint keychain, int serviceLength, byte[] service, int accountLength, byte[] account,
        int* secretLength, nint* secret, nint* item);
    [DllImport(Security)]
    static extern int SecKeychainAddGenericPassword(nint keychain, int serviceLength, byte[] service, int accountLength, byte[] account,
        int secretLength, byte[] secret, nint* item);
    [DllImport(Security)] static extern int SecKeychainItemDelete(nint item);
    [DllImport(Security)] static extern int SecKeychainItemFreeContent(nint attributes, nint secret);
    [DllImport(Foundation)] static extern void CFRelease(nint item);
}
