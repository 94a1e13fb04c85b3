using System.Runtime.InteropServices;
using Everglow.Engine.Core;

namespace Everglow.Engine.Platform;

/// <summary>The keyring of a Linux desktop.</summary>
sealed unsafe class SecretService : ISecrets
{
    const string Glib = "libglib-2.0.so.0", Secret = "libsecret-1.so.0", SchemaName = "org.everglow.Secret", Attribute = "name";
    const int SchemaSize = 1024;                  // larger than the library's own structure
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(3);

    readonly nint schema, hash, equal, free;

    SecretService(nint glib)
    {
        hash = NativeLibrary.GetExport(glib, "g_str_hash");
        equal = NativeLibrary.GetExport(glib, "g_str_equal");
        free = NativeLibrary.GetExport(glib, "g_free");
        schema = (nint)NativeMemory.AllocZeroed(SchemaSize);
        ((nint*)schema)[0] = Marshal.StringToCoTaskMemUTF8(SchemaName);
        ((nint*)schema)[2] = Marshal.StringToCoTaskMemUTF8(Attribute);
    }

    /// <summary>The keyring, or null where there is none.</summary>
    public static SecretService? Open()
    {
        bool hasBus = Environment.GetEnvironmentVariable("DBUS_SESSION_BUS_ADDRESS") is { Length: > 0 }
            || File.Exists($"{Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR")}/bus");
        if (!OperatingSystem.IsLinux() || !hasBus || !NativeLibrary.TryLoad(Glib, out nint glib) || !NativeLibrary.TryLoad(Secret, out _))
            return null;
        var keyring = new SecretService(glib);
        return keyring.Answers() ? keyring : null;
    }

    bool Answers() => Soon(() =>
    {
        nint table = Attributes(""), error = 0;
        secret_password_free(secret_password_lookupv_sync(schema, table, 0, ref error));
        g_hash_table_unref(table);
        return Check(error);
    });

    public bool Lasts => true;

    public string? Read(string name) => Soon(() =>
    {
        nint table = Attributes(name), error = 0;
        nint found = secret_password_lookupv_sync(schema, table, 0, ref error);
        g_hash_table_unref(table);
        Check(error);
        string? value = Marshal.PtrToStringUTF8(found);
        if (found != 0) secret_password_free(found);
        return value;
    });

    public bool Write(string name, string value) => Soon(() =>
    {
        nint table = Attributes(name), error = 0;
        bool isDone = value == ""
            ? secret_password_clearv_sync(schema, table, 0, ref error) != 0 || error == 0      // it may not have existed
            : secret_password_storev_sync(schema, table, null, $"Everglow: {name}", value, 0, ref error) != 0;
        g_hash_table_unref(table);
        Check(error);
        return isDone;
    });

    /// <summary>A locked keyring asks the player first; the game must not freeze until then.</summary>
    static T? Soon<T>(Func<T> work)
    {
        var asked = Task.Run(work);
        if (asked.Wait(Patience)) return asked.Result;
        Log.Warning("the system's keyring does not answer");
        return default;
    }

    nint Attributes(string name)
    {
        nint table = g_hash_table_new_full(hash, equal, free, free);
        g_hash_table_insert(table, g_strdup(Attribute), g_strdup(name));
        return table;
    }

    static bool Check(nint error)
    {
        if (error == 0) return true;
        Log.Warning($"the system's keyring cannot be used: {Marshal.PtrToStringUTF8(((nint*)error)[1])}");
        g_error_free(error);
        return false;
    }

    [DllImport(Glib)] static extern nint g_hash_table_new_full(nint hash, nint equal, nint freeKey, nint freeValue);
    [DllImport(Glib)] static extern int g_hash_table_insert(nint table, nint key, nint value);
    [DllImport(Glib)] static extern void g_hash_table_unref(nint table);
    [DllImport(Glib)] static extern nint g_strdup([MarshalAs(UnmanagedType.LPUTF8Str)] string text);
    [DllImport(Glib)] static extern void g_error_free(nint error);
    [DllImport(Secret)] static extern nint secret_password_lookupv_sync(nint schema, nint attributes, nint cancel, ref nint error);
    [DllImport(Secret)] static extern int secret_password_clearv_sync(nint schema, nint attributes, nint cancel, ref nint error);
    [DllImport(Secret)] static extern void secret_password_free(nint password);
    [DllImport(Secret)]
    static extern int secret_password_storev_sync(nint schema, nint attributes, [MarshalAs(UnmanagedType.LPUTF8Str)] string? collection,
        [MarshalAs(UnmanagedType.LPUTF8Str)] string label, [MarshalAs(UnmanagedType.LPUTF8Str)] string password, nint cancel,
        ref nint error);
}
