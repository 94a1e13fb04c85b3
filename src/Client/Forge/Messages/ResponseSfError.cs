using Everglow.Skills;

namespace Everglow.Forge;

public sealed class ResponseSfError : Response
{
    public string? msg;

    public ResponseSfError() => Cmd = "sfError";

    public override void Execute() => CharacterClass.RaiseErrorMessage(msg ?? "");
}
