using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>Plays the films of the story.</summary>
public static class Cutscenes
{
    sealed record Wish(int Id, bool IsReplay, Action Then);

    /// <summary>The one that the server was asked for.</summary>
    [PerVisit] static Wish? asked;

    /// <summary>Raised with a film that is over, also when it could not begin.</summary>
    public static Signal<int> DialogEnd { get; } = new();

    /// <summary>Whether one has the screen, or loads behind it.</summary>
    public static bool IsPlaying => CutsceneScreen.IsTaken;
    /// <summary>Whether one is about to take the screen.</summary>
    public static bool IsComing => asked != null || Cinematic.IsComing;

    /// <summary>Whether the player wants the film to go on, and nothing lies in front of it.</summary>
    internal static bool GoOnPressed() => !UIManager.IsAnyShown && GameInput.Instance?.GoOnPressedThisFrame() == true;

    /// <summary>Whether he wants to see the page before again.</summary>
    internal static bool GoBackPressed() => !UIManager.IsAnyShown && GameInput.Instance?.GoBackPressedThisFrame() == true;

    /// <summary>Plays a film as soon as it is known. Of two that are asked for quickly only the newer one plays.</summary>
    /// <param name="isReplay">Whether the map always gets its own music back afterwards.</param>
    /// <param name="then">Called when it has ended, or cannot begin. Not called when the player is elsewhere by then.</param>
    public static void Play(int id, bool isReplay = false, Action? then = null)
    {
        if (asked?.Id == id) return;
        var (former, cell) = (asked, Entity.mainPlayer?.Frame);
        asked = new(id, isReplay, () =>
        {
            if (Entity.mainPlayer?.Frame == cell) then?.Invoke();
        });
        if (former != null) DialogEnd.Raise(former.Id);
        Entity.mainPlayer?.StopWalking();
        if (id <= 0) LoadJson(asked, null);
        else Ask(asked);
    }

    static void Ask(Wish film)
    {
        // Another film may be wanted by now, or the player may be on another map.
        bool IsWanted() => asked?.Id == film.Id;
        Game.Instance?.Run(UINotify.AskForPatience(IsWanted));
        PendingRequests.Insist(new RequestGetDialog(film.Id), IsWanted, answer =>
        {
            if (!IsWanted()) return;
            LoadJson(asked!, answer?.data?.JsonText);
            if (answer == null) PendingRequests.Unanswered.Raise(PendingRequests.TryAgain);
        });
    }

    /// <summary>Plays an animated film, or a talk of two, as soon as the server has sent it.</summary>
    public static void PlayCinematic(int id) => PendingRequests.Send(new RequestGetCutscene(id), answer =>
    {
        if (answer?.ID == null) DialogEnd.Raise(id);
        if (answer == null) PendingRequests.Unanswered.Raise(PendingRequests.TryAgain);
    });

    static void LoadJson(Wish film, string? text)
    {
        asked = null;
        if (text != null && Game.Instance is { } game && Dialogger_Data.Read(text) is { } data)
        {
            End();
            var player = Templates.Make("Prefab/Cutscene", game.Transform)?.Get<CutscenePlayer>();
            player?.StartCutscene(data, film.Id, film.IsReplay, film.Then);
            return;
        }
        if (text != null) ChatLines.Warn("This part of the story cannot be shown.");
        DialogEnd.Raise(film.Id);
        film.Then();
    }

    /// <summary>Ends the present film. Nobody waits for one that has not begun.</summary>
    public static void End()
    {
        asked = null;
        Cinematic.Forget();
        CutscenePlayer.Instance?.Cancel();
        Cinematic.Instance?.EndPressed();
        Cutscene.Instance?.end();
    }
}
