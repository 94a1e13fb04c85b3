using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Scripts;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Client.Tests.Scripts;

public sealed class PortalTests
{
    const int Film = 1;

    [Fact]
    public void A_portal_travels_after_its_film_but_not_when_either_is_gone_or_the_player_elsewhere()
    {
        using var run = new GameRun();
        run.Enter();
        var sent = new List<string>();
        Tellum.RawRequestSent.Add(sent.Add);
        try
        {
            var portal = new SceneObject("portal").Add<AS_JoinMap>();
            int Journeys(Action meanwhile, string? cell = null)
            {
                run.Do(() =>
                {
                    portal = new SceneObject("portal").Add<AS_JoinMap>();
                    (portal.AskFirst, portal.mapName, portal.OptionalCutsceneID) = (false, "mumblewood", Film);
                    portal.StartAction();
                    portal.StartAction();
                });
                run.Until(static () => CutscenePlayer.Instance is { Page: > 0 }, "the film");
                run.Do(meanwhile);
                if (cell != null) run.Until(() => MapCell.CurrentCell == cell, "the cell");
                run.Frames(20);
                run.Do(static () => CutscenePlayer.Instance?.EndPressed());
                run.Frames(20);
                return sent.RemoveAll(static request => request.Contains("\"tfer\"", StringComparison.Ordinal));
            }
            Assert.Equal(0, Journeys(() => portal.Object.DestroyNow()));
            Assert.Equal(0, Journeys(static () => Area.currentArea!.GoToCell("Lane", "Spawn"), "Lane"));
            Assert.Equal(1, Journeys(static () => { }));
            run.Until(static () => Area.currentArea is { mapName: "mumblewood", CurrentCell: not null }, "the wood");
            Assert.Equal(0, Journeys(static () => Entity.mainPlayer!.Die(0)));
        }
        finally { Tellum.RawRequestSent.Remove(sent.Add); }
    }
}
