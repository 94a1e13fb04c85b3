using Everglow.Engine.Animation;

namespace Everglow.Story;

/// <summary>Names the animators of something that was made for cutscenes. Without it, the first one counts.</summary>
[ForArchives]
public sealed class Dialogger_MetaData : Component
{
    public Animator? anim, anim2;
}
