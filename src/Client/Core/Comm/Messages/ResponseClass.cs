/*
 * Carries a user's resource values, a threshold and two colour numbers as updateClass.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseClass : Response
{
    public int uid;
    public int ResourceColor;
    public int RP;
    public int MaxRP;
    public int Threshold;
    public int ThresholdColor;

    public ResponseClass() => Cmd = "updateClass";
}
