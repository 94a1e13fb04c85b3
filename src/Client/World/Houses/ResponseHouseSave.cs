/*
 * Carries the outcome of houseSave with an optional reason, and defines no Execute of its own.
 */
namespace Everglow.World;

public sealed class ResponseHouseSave : Response
{
    public bool success;
    public string? reason;

    public ResponseHouseSave() => Cmd = "houseSave";
}
