/*
 * Builds a branching film in the editor, then watches it there and in the game, and demands that
 * every page looks the same in both. Make writes the pages, Watch walks through a running film and
 * takes a picture in words of each page with Seen, and the test compares the two lists for each
 * answer. The editor and the game are driven through the same Dialogger_Manager type, so one Watch
 * serves both.
 */
using Everglow.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Films;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Client.Tests.Films;

/// <summary>A film that is made in the editor, and then played.</summary>
public sealed class SameFilmTests : OnFilmEditor
{
    public SameFilmTests() : base(new())
    {
        // Cleared before Begin makes the editor, so that it does not start with switches left over
        // in the store.
        foreach (string key in (string[])["dl_autoKey", "dl_autoAnKey", "dl_timer", "dl_redr"]) Store.Delete(key);
        run.Enter();
    }

    /// <summary>Marla asks; one answer lets her run away, the other lets her stay, and both lead to the same end.</summary>
    void Make()
    {
        // Looked up anew on each use, since loading the cast again replaces the actors.
        static CutsceneActor Marla() => Editor.player.GetActorFromID(0)!;
        void Page(string words, params Action[] more)
        {
            Press(Editor.GeneratePage);
            // Only the first page adds the box; the later ones go on using box 0.
            if (Editor.player.boxList.Count == 0) Press(Editor.Button_AddBox);
            Press(() => Editor.Set(Box(0), BoxLine.Text, words));
            foreach (var change in more) Press(change);
        }
        Press(static () => Editor.AddToCast("npc", "201"));
        Page("Nobody reads this.", static () => Editor.SetFade("CutToBlack"));
        Page("Shall I run?", static () => Editor.SetFade("FadeFromBlack"),
            static () => Editor.Put("Buttons", "Run", "Stay", "", "run", "stay", "", "0", "0", "0", "1", "", "", "", "0", "0", "0", ""));
        Page("I run.", static () => Editor.Put("Label", "run"), static () => Editor.LeadTo("end"),
            static () => Editor.Change(Marla(), Marla().Line.With(ActorLine.X, "300").With(ActorLine.Motion, "1 4")),
            static () => Editor.Properties_ActorAnimation(Marla(), "Run"));
        // Turns by itself, which takes Watch through its waiting branch. Without a redirect it
        // goes on to the next page, "end".
        Page("I stay.", static () => Editor.Put("Label", "stay"), static () => Editor.TurnAfter(3),
            static () => Editor.Set(Marla(), ActorLine.X, "-200"));
        // Both branches meet here with Marla in different places and animations, which is where
        // the editor and the game could differ most easily.
        Page("The end.", static () => Editor.Put("Label", "end"));
        Page("Dark.", static () => Editor.SetFade("FadeToBlack"));
        Page("Still dark.");
    }

    /// <summary>All that somebody sees of the page.</summary>
    static string Seen(Dialogger_Manager film)
    {
        var actors = film.actorList.Select(static actor => $"{actor.Name} {actor.Transform.Position} {actor.Transform.Scale} "
            + $"{actor.Object.IsActiveInScene} {actor.Object.Layer} {actor.anim!.Current.Name} {actor.anim.Speed}");
        var boxes = film.boxList.Select(static box => $"{box.BoxBGTF.Object.IsActiveInScene} {box.BoxBGTF.SizeDelta} {box.text.Text}");
        return string.Join('\n', [$"page {film.pageNumber}", $"{film.cam.Transform.Position} {film.fader.image.Color}",
            $"answers {film.choices.optionsShown}", .. boxes, .. actors]);
    }

    /// <summary>Goes through the film, and tells what each page looked like.</summary>
    List<string> Watch(Dialogger_Manager film, string answer, Action next)
    {
        var seen = new List<string>();
        // Starts at 0, which is no visible page, and ends when a step no longer changes the number
        // or the film is gone.
        for (int page = 0; page != film.pageNumber && film.IsAlive();)
        {
            page = film.pageNumber;
            // Lets movements and fades come to rest, so that the picture does not depend on the
            // frame in which it is taken.
            run.Frames(100);
            seen.Add(Seen(film));
            // An open question comes first, as only an answer leads on; then a timer, which is
            // waited for; only otherwise is the next page called.
            if (film.choices.optionsShown)
            {
                var all = new List<Dialogger_OptionButton>();
                film.choices.Object.GetAllBelow(all);
                run.Do(all.Find(one => one.button.Caption!.Text == answer)!.button.Click);
            }
            else if (film.IsWaiting) run.Until(() => film.pageNumber != page, "the next page");
            else run.Do(next);
            run.Frames(3);
        }
        return seen;
    }

    [Fact]
    public void Each_page_looks_in_the_game_as_in_the_editor_whichever_branch_leads_there()
    {
        Begin();
        if (Editor.saveWindow.IsActive) Press(Editor.SaveHitNo);
        Make();
        // Written once, so both answers are played in the game from the same text.
        string text = Editor.dData.Write();
        foreach (string answer in (string[])["Run", "Stay"])
        {
            Press(Editor.HomePage);
            var made = Watch(Editor.player, answer, Editor.NextPage);
            run.Do(() => Templates.Make("Prefab/Cutscene", Game.Instance!.Transform)!.Get<CutscenePlayer>()!
                .StartCutscene(Dialogger_Data.Read(text)!, 7, false, null));
            // The game loads its cast first, and page 0 would end Watch at once.
            run.Until(static () => CutscenePlayer.Instance is { Page: > 0 }, "the first page");
            var film = CutscenePlayer.Instance!.film;
            var played = Watch(film, answer, film.NextPage);
            // Seven pages were made and each answer skips one: Run sees 1, 2, 3, 5, 6, 7 and Stay
            // sees 1, 2, 4, 5, 6, 7.
            Assert.Equal(6, made.Count);
            Assert.Equal(string.Join("\n\n", made), string.Join("\n\n", played));
        }
        run.Do(Editor.Object.DestroyNow);
    }
}
