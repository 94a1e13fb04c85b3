using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>Plays the films of the story.</summary>
public static class Cutscenes
{
    /// <summary>The one that the server was asked for.</summary>
    [PerVisit] static int? asked;

    /// <summary>Raised with a film that is over, also when it could not begin.</summary>
    public static Signal<int> Ended { get; } = new();

    /// <summary>Whether one has the screen, or loads behind it.</summary>
    public static bool IsPlaying => CutsceneScreen.IsTaken;
    /// <summary>Whether one is about to take the screen.</summary>
    public static bool IsComing => asked != null;

    /// <summary>Plays a film as soon as it is known. Of two that are asked for quickly only the newer one plays.</summary>
    /// <param name="isReplay">Whether the map always gets its own music back afterwards.</param>
    /// <param name="then">Called when it has ended, or cannot begin. Not called when the player is elsewhere by then.</param>
    public static void Play(int id, bool isReplay = false, Action? then = null)
    {
        if (asked == id) return;
        var former = asked;
        asked = id > 0 ? id : null;
        if (former is { } replaced) Ended.Raise(replaced);
        if (asked == null)
        {
            Ended.Raise(id);
            then?.Invoke();
            return;
        }
        Entity.mainPlayer?.StopWalking();
        PendingRequests.Send(new RequestGetDialog(id), answer =>
        {
            // Another film may be wanted by now, or the player may be on another map.
            if (asked != id) return;
            asked = null;
            Begin(id, answer?.data?.JsonText, isReplay, then);
        });
    }

    static void Begin(int id, string? text, bool isReplay, Action? then)
    {
        if (Game.Instance is not { } game || Dialogger_Data.Read(text) is not { } film)
        {
            if (text != null) ChatLines.Warn("This part of the story cannot be shown.");
            Ended.Raise(id);
            then?.Invoke();
            return;
        }
        End();
        Templates.Make("Prefab/Cutscene", game.Transform)?.Get<Dialogger_Manager>()?.Begin(film, id, isReplay, then);
    }

    /// <summary>Ends the present film. Nobody waits for one that has not begun.</summary>
    public static void End()
    {
        asked = null;
        Dialogger_Manager.Instance?.Cancel();
        Cinematic.Instance?.EndPressed();
    }
}
