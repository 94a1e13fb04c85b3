using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Scripts;

namespace Everglow.Client.Tests.Scripts;

public sealed class PortalTests
{
    const int UnknownFilm = 999;

    [Fact]
    public void A_portal_travels_after_its_film_but_not_when_it_is_gone_by_then()
    {
        using var run = new GameRun();
        run.Enter();
        var sent = new List<string>();
        Tellum.RawRequestSent.Add(sent.Add);
        try
        {
            foreach (bool isGone in new[] { true, false })
            {
                run.Do(() =>
                {
                    var portal = new SceneObject("portal").Add<AS_JoinMap>();
                    (portal.AskFirst, portal.mapName, portal.OptionalCutsceneID) = (false, "mumblewood", UnknownFilm);
                    portal.StartAction();
                    portal.StartAction();
                    if (isGone) portal.Object.DestroyNow();
                });
                // A film that nobody knows counts as over when no answer has come.
                run.Frames(300);
                Assert.Equal(isGone ? 0 : 1, sent.Count(static request => request.Contains("\"tfer\"", StringComparison.Ordinal)));
            }
        }
        finally { Tellum.RawRequestSent.Remove(sent.Add); }
    }
}
