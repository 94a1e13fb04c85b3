using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Items;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Benchmarks;

/// <summary>Memory over an hour of play: people who talk, fights, windows, and ways between town and wood.</summary>
/// <remarks>
/// The practice server is included. So is what the software driver keeps beyond its pictures: shaders, and pictures that are long
/// deleted. That comes and goes by 60 MB or more, also from one run to the next; the objects and the visits do not depend on it.
/// </remarks>
static class MemoryBenchmark
{
    const int Minutes = 60, Early = 10, Stay = 5, FramesPerMinute = 600, Crowd = 20, Growth = 30, Visits = 12;
    const int Swing = 8;                           // megabytes between one visit and the next, which do not add up

    static readonly Action[] Windows =
    [
        static () => GameWindows.Open<UIInventory>(), static () => GameWindows.Open<UIQuests>(),
        static () => GameWindows.Open<UICharacterCanvas>(), static () => GameWindows.CloseAll(),
    ];

    public static void Run()
    {
        // With software rendering the driver lies in this process: its compiler, and the textures.
        long before = Environment.WorkingSet;
        var empty = new Host(HostOptions.Offscreen);
        for (int i = 0; i < 10; i++) empty.RunFrame(0.1f);
        long driver = Environment.WorkingSet - before, early = 0;

        using var town = new Town(Crowd);
        Screen.IsWatched = false;
        for (int minute = 0; minute < Minutes; minute++)
        {
            if (minute == Early) early = Held;
            if (minute % Stay == Stay - 1) Travel(town, minute / Stay % 2 == 0 ? "mumblewood" : "tallowby");
            Play(town, minute);
        }
        driver += Texture.TotalBytes;
        Table.AddMemory($"what the process holds after {Early} minutes of play", early - driver, 280);
        Table.AddMemory($"  after {Minutes} minutes", Held - driver, Math.Min(280, (int)((early - driver) >> 20) + Growth));
        Table.AddMemory("  of that, objects", GC.GetTotalMemory(true), 48);
        Table.AddMemory("beside it, the graphics driver", driver);
        Table.AddMemory("  of that, pictures", Texture.TotalBytes);
    }

    /// <summary>What stays when a player signs out and in again.</summary>
    public static void RunVisits()
    {
        using var town = new Town(Crowd);
        long early = 0;
        for (int visit = 1; visit <= Visits; visit++)
        {
            Travel(town, "mumblewood");
            Travel(town, "tallowby");
            Play(town, visit);
            if (visit == 2) early = GC.GetTotalMemory(true);
            if (visit < Visits) town.EnterAgain();
        }
        Table.AddMemory("objects after 2 visits", early, 48);
        Table.AddMemory($"  after {Visits} visits", GC.GetTotalMemory(true), (int)(early >> 20) + Swing);
    }

    static long Held
    {
        get
        {
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, true, true);      // gives back what it no longer needs
            return Environment.WorkingSet;
        }
    }

    static void Travel(Town town, string map)
    {
        town.Host.Post(() => Tellum.Instance!.sendRequest(new RequestMoveToArea(Entity.mainPlayer!.Name, map, "", "Enter", "Spawn")));
        town.Until(() => Area.currentArea is { mapName: var name, CurrentCell.IsEveryoneLoaded: true } && name == map, map);
    }

    static void Play(Town town, int minute)
    {
        for (int frame = 0; frame < FramesPerMinute; frame++)
        {
            if (frame % 10 == 0) new ResponseChat($"It is {minute} past something, and {frame}.", "Wrenna", "zone").Execute();
            if (frame % 50 == 0) town.Host.Post(Windows[frame / 50 % Windows.Length]);
            town.Host.RunFrame(0.1f);
        }
    }
}
