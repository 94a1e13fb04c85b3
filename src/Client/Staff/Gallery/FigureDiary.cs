using Everglow.Engine.Animation;

namespace Everglow.Staff;

/// <summary>Logs the states that an animator enters and leaves, and the marks of its clips.</summary>
public sealed class FigureDiary : Component, IStateListener
{
    public PageNotes? Notes;

    float told;

    public void Entered(in StateInfo state)
    {
        Notes?.Say($"<color=#FFDC86>{state.Name}</color> begins");
        told = state.Share;
    }

    public void Updated(in StateInfo state) => TellMarks(state);

    public void Left(in StateInfo state)
    {
        TellMarks(state);                          // the last marks may have passed in the frame of the change
        Notes?.Say($"{state.Name} ends after {state.Share * (state.Clip?.Length ?? 0):0.00} s");
    }

    void TellMarks(in StateInfo state)
    {
        if (state.Clip is not { } clip) return;
        for (int loop = (int)told; loop <= (state.Loop ? (int)state.Share : 0); loop++)
            foreach (var mark in clip.Marks)
                if (loop + mark.Time / clip.Length is var at && at > told && at <= state.Share)
                    Notes?.Say($"  {mark.Name} at {mark.Time:0.00} s");
        told = state.Share;
    }
}
