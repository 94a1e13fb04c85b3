namespace Everglow.Looks;

static class LookCommands
{
    [ChatCommand("charedit", Access = Access.Vip)]
    static void HandleCharEdit(string[] words) => Tellum.Instance?.sendRequest(new RequestCmd("charedit", words));
}
