namespace Everglow.Engine.Scene;

/// <summary>The steps of one frame, in order.</summary>
public enum FrameStep
{
    Clock, Input, Fixed, Start, Update, Routines, Tweens, Animators, LateUpdate, Layout, Draw, EndOfFrame, Destruction, Present
}
