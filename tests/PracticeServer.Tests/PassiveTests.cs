using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Tests;

/// <summary>What the ranks of a class bring: each passive does what the class page says.</summary>
public sealed class PassiveTests : IDisposable
{
    const string Foe = "m:-1";

    readonly PracticeHost host = PracticeHost.Start(new PracticeOptions { Trouble = "" });

    public void Dispose() => host.Dispose();

    /// <param name="times">How much more of it there is from that rank on.</param>
    [Theory]
    [InlineData(1041, 2, "health", 1.1f)]
    [InlineData(1041, 4, "force of pushed enemies", 0.9f)]
    [InlineData(1041, 6, "rolls", 2)]
    [InlineData(1042, 2, "mana each second", 1.1f)]
    [InlineData(1042, 4, "reach of Read Aloud", 1.29f)]
    [InlineData(1042, 6, "harm to a puddle", 0.5f)]
    [InlineData(1043, 2, "speed", 1.12f)]
    [InlineData(1043, 4, "luck", 1.6f)]
    [InlineData(1043, 6, "leaps", 1.5f)]
    [InlineData(1044, 2, "mana each second", 1.1f)]
    [InlineData(1044, 4, "healing", 1.1f)]
    [InlineData(1044, 6, "bandage", 1.4f)]
    public async Task A_rank_brings_what_its_passive_promises(int job, int rank, string what, float times)
    {
        using var nora = await new RawPlayer(host, "StaffNora").Arrive();
        async Task<float> Learn(int points)
        {
            nora.Send("cmd", "item", $"{job}", $"{points}");
            await nora.Heard();
            nora.Send("equipItem", $"{job}");
            var sheet = (await nora.Next("statUpdate"))["sta"]!;
            return what switch
            {
                "speed" => (float)sheet["tms"]!,
                "luck" => (float)sheet["tcr"]!,
                _ => await Measure(nora, what)
            };
        }
        float before = await Learn(Balance.PointsOf(rank) - 1);
        host.Advance(30_000);
        Assert.Equal(times, await Learn(1) / before, 0.04f);
    }

    async Task<float> Measure(RawPlayer nora, string what)
    {
        switch (what)
        {
            case "health":
                nora.Send("equipItem", "1041");
                return (int)(await nora.Next("statUpdate"))["MaxHP"]!;
            case "rolls": return Nodes(await nora.Use(4, ""), "SpawnPickup").Count();
            case "healing": return -(float)Nodes(await nora.Use(2, ""), "Damage").Single()["Damages"]![0]!;
            case "bandage":
                await nora.Use(2, "");
                return (int)(await nora.Next("AuraIcon"))["entries"]![0]!["totalMs"]!;
            case "leaps":
                int leaps = 0;
                while ((int)(await nora.Use(4, ""))["StatusCode"]! != 0) leaps++;
                return leaps;
            case "mana each second":
                for (int slot = 3; slot <= 4; slot++) await nora.Use(slot, "");
                var mana = (await nora.Within(6500)).Where(line => (string?)line["Cmd"] == "hpmp" && (string?)line["unm"] == nora.Name)
                    .Select(static line => (float)line["RP"]!).ToList();
                return (mana[^1] - mana[1]) / (mana.Count - 2);
        }
        return await Spar(nora, what);
    }

    /// <summary>With a monster that attacks when it is told to.</summary>
    async Task<float> Spar(RawPlayer nora, string what)
    {
        await RawPlayer.Trouble(host, $"strong=100&player={nora.Name}&spar={(what == "harm to a puddle" ? 102 : 101)}");
        Task Let(string attack) => RawPlayer.Trouble(host, $"player={nora.Name}&strike={attack}");
        switch (what)
        {
            case "force of pushed enemies":
                await nora.Use(2, Foe);
                await nora.Use(2, Foe);
                float sum = 0;
                for (int i = 0; i < 100; i++)
                {
                    await Let("Bump");
                    sum += await Harm(nora);
                }
                return sum;
            case "harm to a puddle":
                async Task<float> Burn()
                {
                    await Let("Hiccup");
                    nora.Send("gmah", Foe, "HitTiles", "0", "1");
                    return await Harm(nora);
                }
                await nora.Use(4, "");
                sum = 0;
                for (int i = 0; i < 50; i++) sum += await Burn();
                return sum;
            default:
                await nora.Use(2, "");
                for (int away = 24; ; away--)
                {
                    nora.Send("mv", "-24", "-8", "0", "0", "1");
                    nora.Send("mvtgt", Foe, $"{away - 24}", "-8");
                    host.Advance(600);
                    nora.Send("gas", Foe);
                    if ((await nora.Heard()).SelectMany(static line => Nodes(line, "InstantDamage"))
                        .Any(static hit => hit["Targets"]!.Any())) return away;
                }
        }
    }

    static async Task<float> Harm(RawPlayer nora) =>
        (float)(await nora.Next("Attack", static it => (string?)it["Caster"] == Foe && Hits(it).Any()))["Nodes"]!
            .SelectMany(static node => node["Damages"] ?? new JArray()).First();

    static IEnumerable<JToken> Hits(JObject attack) => attack["Nodes"]!.SelectMany(static node => node["Damages"] ?? new JArray());

    static IEnumerable<JToken> Nodes(JObject attack, string name) =>
        attack["Nodes"]?.Where(node => (string?)node["Name"] == name) ?? [];
}
