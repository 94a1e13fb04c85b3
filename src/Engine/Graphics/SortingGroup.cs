using Everglow.Engine.Resources;

namespace Everglow.Engine.Graphics;

/// <summary>Draws its object and everything below it as one item of the draw queue.</summary>
[ForArchives]
public sealed class SortingGroup : Drawable
{
    static int count;
    Drawing? last;
    int turn, lastFrame, lastVersion;

    /// <summary>Whether it is sorted among everything else, not within the group above it. Set it before the group is enabled.</summary>
    public bool IsApart { get; set; }

    /// <summary>
    /// With how many groups it takes turns: its members are posed and sorted in every n-th frame; in between they are drawn as they
    /// were, where the group stands now.
    /// </summary>
    [CodeOnly] public int Turns { get; set; } = 1;

    internal DrawQueue Members { get; } = new();
    protected internal override bool IsGround => true;

    /// <summary>Whether it is drawn as it was.</summary>
    internal bool Rests => Turns > 1 && (Clock.Frame + turn) % Turns != 0 && lastFrame > Clock.Frame - Turns
        && lastVersion == Members.Version;

    internal void Draw(Painter painter, in Sight sight)
    {
        if (Turns <= 1 || !sight.IsMain) Members.Draw(painter, sight);
        else if (Rests) last!.Draw(painter, Transform.World);
        else
        {
            if (last == null) (last, turn) = (new(), count++);
            last.Begin(Transform.World);
            painter.Recorder = last;
            Members.Draw(painter, sight);
            if (painter.Recorder == last) (lastFrame, lastVersion) = (Clock.Frame, Members.Version);
            painter.Recorder = null;
        }
    }
}
