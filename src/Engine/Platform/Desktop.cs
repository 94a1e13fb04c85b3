using System.ComponentModel;
using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;
using static SDL.SDL3;

namespace Everglow.Engine.Platform;

/// <summary>Access to the rest of the player's system: files, clipboard, browser.</summary>
public static partial class Desktop
{
    /// <summary>Milliseconds after which a browser that still runs counts as open.</summary>
    const int BrowserPatience = 10_000;

    static string copied = "";

    /// <summary>The folder for the player's own files, such as photos.</summary>
    public static FileFolder Files => new(Folders.Data);

    /// <summary>The manufacturer's name for this machine; empty where the system does not tell.</summary>
    public static string Model { get; } = ReadModel();

    static string ReadModel()
    {
        try { return File.ReadAllText("/sys/class/dmi/id/product_name").Trim(); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return ""; }
    }

    /// <summary>Writes into the console that the game was started from, which Windows keeps from programs with a window.</summary>
    public static void JoinConsole()
    {
        const int Starter = -1;
        if (OperatingSystem.IsWindows()) AttachConsole(Starter);
    }

    [LibraryImport("kernel32.dll")] private static partial int AttachConsole(int process);

    static bool HasWindow => Host.Current.Options.Mode == HostMode.Window && GlContext.Current != null;

    /// <summary>The system's clipboard. Without a window the text stays in the game.</summary>
    public static string Clipboard
    {
        get => HasWindow ? SDL_GetClipboardText() ?? "" : copied;
        set
        {
            if (HasWindow) SDL_SetClipboardText(value);
            else copied = value;
        }
    }

    /// <summary>Raised with the address of each page that opens; without a window nothing else happens.</summary>
    public static Signal<string> Opened { get; } = new();

    /// <summary>Raised with the address of a page for which no browser has opened.</summary>
    public static Signal<Uri> NotOpened { get; } = new();

    /// <summary>Opens a page in the player's browser; accepts only complete http and https addresses.</summary>
    /// <remarks>It works once for each press of the player, and only while that is handled; see <see cref="PlayerPress"/>.</remarks>
    public static void Open(string address)
    {
        if (!MayOpen(address, out var page)) return;
        Opened.Raise(page.AbsoluteUri);
        if (HasWindow) Show(page);
    }

    /// <summary>Whether a page may be opened now, or the player asked about it. That uses up his press.</summary>
    public static bool MayOpen(string address, [NotNullWhen(true)] out Uri? page)
    {
        string? reason = !Http.IsAddress(address, out page) ? "it is no web address"
            : !PlayerPress.Use() ? "the player has pressed nothing for it"
            : OwnNetwork.Has(page) ? "it lies in the player's own network" : null;
        if (reason != null) Log.Warning($"'{address}' is not opened: {reason}");
        return reason == null;
    }

    static async void Show(Uri page)
    {
        if (await OwnNetwork.Leads(page)) Log.Warning($"'{page}' is not opened: it leads into the player's own network");
        else if (await Task.Run(() => StartBrowser(page.AbsoluteUri)) is { } fault)
        {
            Log.Warning($"the browser does not open: {fault}");
            NotOpened.Raise(page);
        }
    }

    /// <returns>Why it does not open, or null.</returns>
    internal static string? StartBrowser(string address)
    {
        if (!OperatingSystem.IsLinux()) return SDL_OpenURL(address) ? null : SDL_GetError();
        // SDL would not wait for what the starter says. In a session of its own, the browser outlives the game and its console.
        var start = new ProcessStartInfo("setsid", ["xdg-open", address]);
        start.Environment.Remove("LD_PRELOAD");             // what game launchers put there is not for browsers
        try
        {
            using var starter = Process.Start(start)!;
            // Some starters become the browser, and end with it.
            return !starter.WaitForExit(BrowserPatience) || starter.ExitCode == 0 ? null : $"xdg-open ends with {starter.ExitCode}";
        }
        catch (Win32Exception error) { return error.Message; }
    }
}
