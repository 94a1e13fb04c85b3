namespace Everglow.Looks;

static class LookCommands
{
    [ChatCommand("charedit", Access = 22)]
    static void HandleCharEdit(string[] words) => Tellum.Instance?.sendRequest(new RequestCmd("charedit", words));
}
