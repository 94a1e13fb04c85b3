/*
 * Passes a refusal on as an error message, empty if none came with it.
 */
using Everglow.Skills;

namespace Everglow.Forge;

public sealed class ResponseSfError : ForgeAnswer
{
    public string? msg;

    public ResponseSfError() => Cmd = "sfError";

    public override void Execute() => CharacterClass.RaiseErrorMessage(msg ?? "");
}
