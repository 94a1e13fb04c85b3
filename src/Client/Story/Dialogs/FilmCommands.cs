/*
 * Passes the words of the "dialog" and "cutscene" chat commands on unchanged, as a RequestCmd of
 * the same name; nothing is played here, and without a Tellum instance nothing is sent.
 */
namespace Everglow.Story;

// Chat commands that play a cutscene.
static class FilmCommands
{
    [ChatCommand("dialog", Access = 40, Refusal = "Inner dialog activated! You have a serious talk with yourself in your own mind."
        + " But you end up agreeing to disagree with yourself.")]
    static void HandleDialog(string[] words) => Tellum.Instance?.sendRequest(new RequestCmd("dialog", words));

    [ChatCommand("cutscene", Access = 40, Refusal = "Cutscenes!? Yes. There should be more cutscenes about you.")]
    static void HandleCutscene(string[] words) => Tellum.Instance?.sendRequest(new RequestCmd("cutscene", words));
}
