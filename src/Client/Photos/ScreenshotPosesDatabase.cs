using Everglow.Engine.Graphics;

namespace Everglow.Photos;

/// <summary>All poses to choose from: first the one of somebody who just stands, then that of somebody who has fallen.</summary>
public sealed class ScreenshotPosesDatabase
{
    public sealed class PoseData
    {
        public string displayName = "";
        public Sprite? icon;
        /// <summary>The state of the figure's animator.</summary>
        public string emote = "";
        /// <summary>Whether it repeats when the player starts it again.</summary>
        public bool PlayLooped = true;
    }

    public List<PoseData> poses = [];
}
