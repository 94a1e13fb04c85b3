/*
 * Carries a name with its level, health limit and experience numbers as LevelUp.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseLevelUp : Response
{
    public string? unm;
    public int Level;
    public int HPMax;
    public int ExpToLevel;
    public int Exp;

    public ResponseLevelUp() => Cmd = "LevelUp";
}
