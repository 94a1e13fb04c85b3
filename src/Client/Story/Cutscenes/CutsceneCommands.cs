/*
 * Both commands pass their text to one parser, which hands a valid number to Cutscenes.Play.
 */
namespace Everglow.Story;

// Chat commands that play a cutscene.
static class CutsceneCommands
{
    [ChatCommand("dialog",
        Access = Access.Tester, Refusal = "Inner dialog activated! You have a serious talk with yourself in your own mind."
        + " But you end up agreeing to disagree with yourself.")]
    static void HandleDialog(string id) => Play(id);

    [ChatCommand("cutscene", Access = Access.Tester, Refusal = "Cutscenes!? Yes. There should be more cutscenes about you.")]
    static void HandleCutscene(string id) => Play(id);

    static void Play(string id)
    {
        // Text that is no whole number, such as "abc", does nothing; "0" or "-3" gets through, but
        // Cutscenes.Play then raises DialogEnd without asking the server.
        if (int.TryParse(id, out int number)) Cutscenes.Play(number);
    }
}
