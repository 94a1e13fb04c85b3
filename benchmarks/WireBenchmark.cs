using System.Diagnostics;
using Everglow.Core;
using Newtonsoft.Json.Linq;

namespace Everglow.Benchmarks;

/// <summary>
/// Ten thousand movement messages that arrive at once in the town, compared with a plain loop that parses the same texts.
/// </summary>
static class WireBenchmark
{
    const int Messages = 10000, Rounds = 5;

    public static void Run()
    {
        using var town = new Town();
        var texts = new List<string>(Messages);
        long first = 0, last = 0;
        int count = 0;
        bool areKept = false;
        Tellum.RawResponseReceived.Add(text =>
        {
            if (!text.StartsWith("{\"Cmd\":\"movement\"")) return;
            if (areKept) texts.Add(text);          // the game does not keep them, so the measured rounds should not either
            last = Stopwatch.GetTimestamp();
            if (count == 0) first = last;
            Volatile.Write(ref count, count + 1);
        });
        double read = double.MaxValue;
        for (int round = 0; round <= Rounds; round++)
        {
            Volatile.Write(ref count, 0);
            areKept = round == Rounds;
            var asked = town.Trouble($"burst={Messages}");
            double slowest = 0;
            for (int after = 0; after < 20; after += Volatile.Read(ref count) < Messages ? 0 : 1)
            {
                long start = Stopwatch.GetTimestamp();
                town.Host.RunFrame(0.02f);
                slowest = Math.Max(slowest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            asked.GetAwaiter().GetResult();
            double time = Stopwatch.GetElapsedTime(first, last).TotalMilliseconds;
            read = Math.Min(read, time);
            if (round > 0) continue;
            // Without warm-up: players meet their first crowd before the JIT has optimised the code.
            Table.Add($"{Messages:N0} messages at once: read, built, queued", time, 46);
            Table.Add("the slowest frame in the town meanwhile", slowest, 4);
        }

        double plain = double.MaxValue;
        for (int round = 0; round < Rounds; round++)
        {
            long start = Stopwatch.GetTimestamp();
            for (int i = 0; i < Messages; i++) JObject.Parse(texts[i]);
            plain = Math.Min(plain, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        Table.Add("the same when it has happened before", read, 20, plain);
    }
}
