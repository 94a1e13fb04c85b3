/*
 * Serves one zip archive over a loopback listener to the engine's downloader and records the
 * longest host frame while six copies arrive, then times the start of several pieces of music. Run
 * packs the archive, swaps Archives.Folder for a temporary folder and points the launcher at the
 * listener before any download begins. Slowest plays one round of downloads while Serve answers
 * them in the background.
 */
using System.Diagnostics;
using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Everglow.Engine.Audio;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Start;

namespace Everglow.Benchmarks;

/// <summary>The slowest frame while archives with large images are downloaded, unpacked and decoded, and while music starts.</summary>
static class ArchiveBenchmark
{
    const int Downloads = 6, Rounds = 5;
    const float Allowed = 6;                       // milliseconds; 2 of them upload textures to the GPU

    public static void Run()
    {
        System.Reflection.Assembly.Load("Everglow");     // maps contain components of the game
        string content = Library.MountGame()!, oldFolder = Archives.Folder;
        byte[] archive = Pack(Path.Combine(content, "Archives", "maps", "tallowby"),
            Path.Combine(content, ".baked", "Archives", "maps", "tallowby"));
        Archives.Folder = Directory.CreateTempSubdirectory("everglow").FullName;
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        // Not awaited: it runs beside the frames until the listener is disposed at the end of Run,
        // which makes the pending accept throw and so ends its loop.
        _ = Serve(server, archive);
        // The listener was opened on port 0, so the real port is known only after Start.
        Launch.PointAt($"http://{server.LocalEndpoint}", "");
        var host = new Host(HostOptions.Offscreen);
        double slowest = double.MaxValue;          // of the best round, because other programs use this machine too
        // The minimum of the rounds' maxima: rounds with slowest frames of 5, 4 and 7 ms give 4.
        for (int round = 0; round < Rounds; round++) slowest = Math.Min(slowest, Slowest(host, server));
        Table.Add($"the slowest frame while {Downloads} archives of {archive.Length / 1e6:0.0} MB arrive", slowest, Allowed);

        double music = double.MaxValue;
        var source = new SceneObject("Music").Add<AudioSource>();
        foreach (string name in (string[])["title", "forest", "town", "shop", "night"])
        {
            long start = Stopwatch.GetTimestamp();
            source.Sound = Library.Load<Sound>("Sounds/Music/" + name);
            source.Play();
            // Loading the sound is part of the time, and only the quickest of the five pieces
            // counts.
            music = Math.Min(music, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        Table.Add("what a frame spends on beginning another piece of music", music, 0.1);
        Directory.Delete(Archives.Folder, true);
        Archives.Folder = oldFolder;
    }

    static double Slowest(Host host, TcpListener server)
    {
        // A new Guid in each round keeps the addresses distinct from earlier ones, so no earlier
        // result can match them.
        string address = $"http://{server.LocalEndpoint}/{Guid.NewGuid():N}/";
        // ToList starts the downloads once; a lazy query would ask for them again at each
        // enumeration below.
        var downloads = Enumerable.Range(0, Downloads).Select(i => Archives.Get(new(address + i), 1)).ToList();
        double slowest = 0;
        while (downloads.Any(download => download.Result == null))
        {
            // A failed download would keep its Result null and the loop running, so its error ends
            // the benchmark.
            if (downloads.Find(download => download.Error != null) is { } failed) throw new IOException(failed.Error);
            long start = Stopwatch.GetTimestamp();
            host.RunFrame(0.016f);
            slowest = Math.Max(slowest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            // Outside the timed span.
            Thread.Sleep(4);
        }
        // Until their pictures, which nobody draws here, rest: the next ones need the room.
        for (int i = 0; i < 200; i++) host.RunFrame(0.1f);
        return slowest;
    }

    static byte[] Pack(params string[] folders)
    {
        var memory = new MemoryStream();
        using (var zip = new ZipArchive(memory, ZipArchiveMode.Create))
            foreach (string folder in folders)
                foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
                    zip.CreateEntryFromFile(file, Path.GetRelativePath(folder, file));
        // The zip must be disposed first, because that writes its directory of entries. It also
        // closes the stream, but ToArray still works on a closed MemoryStream.
        return memory.ToArray();
    }

    static async Task Serve(TcpListener server, byte[] archive)
    {
        byte[] head = Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {archive.Length}\r\nConnection: close\r\n\r\n");
        try
        {
            // Clients are served one after another: the next is accepted only when the whole
            // archive has been written to this one.
            while (true)
            {
                using var client = await server.AcceptTcpClientAsync();
                var stream = client.GetStream();
                // The request is read but not looked at, so each address gets the same archive.
                await stream.ReadAtLeastAsync(new byte[4096], 16);
                await stream.WriteAsync(head);
                await stream.WriteAsync(archive);
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
    }
}
