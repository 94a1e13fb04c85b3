using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.World;

namespace Everglow.Client.Tests.World;

public sealed class StatueTests
{
    [Fact]
    public void Forty_pedestals_show_players_after_two_requests_and_a_newer_picture_replaces_the_old_one()
    {
        using var run = new GameRun();
        run.Enter();
        var sent = new List<string>();
        void Hear(string line)
        {
            if (line.Contains("getRandomStatues")) sent.Add(line);
        }

        Tellum.RawRequestSent.Add(Hear);
        var pedestals = new List<SceneObject>();
        run.Do(() =>
        {
            for (int i = 0; i < 40; i++)
            {
                var it = new SceneObject("pedestal", Area.currentArea!.CurrentCell!.Transform);
                it.Add<RandomStatue>();
                pedestals.Add(it);
            }
        });
        run.Until(() => pedestals.TrueForAll(static it => it.Find("StatueName")?.Get<WorldText>() is { Text.Length: > 0 }), "all statues");
        Tellum.RawRequestSent.Remove(Hear);
        Assert.Equal(2, sent.Count);

        var (first, old) = (pedestals[0].Get<DynamicStatue>()!.charID, pedestals[0].Get<SpriteRenderer>()!.Sprite);
        run.Trouble("send={\"Cmd\":\"statueVersion\",\"cid\":" + first + ",\"version\":5}");
        run.Until(() => pedestals[0].Get<SpriteRenderer>()!.Sprite != old, "the newer picture");
        Assert.True(pedestals.TrueForAll(it => it.Get<DynamicStatue>()!.charID != first || StatuePictures.CurrentVersion(first) == 5));
    }
}
