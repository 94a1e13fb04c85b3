using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>A screen effect of a room.</summary>
[ForArchives]
public sealed class PostProcessingEffectData : PostEffect
{
    public bool disableDuringCutscenes;
}

/// <summary>Changes the screen effects while it is enabled. The one that was enabled last counts.</summary>
[LooksOnly, ForArchives]
public sealed class PostProcessingEffectApplier : Component
{
    /// <summary>Each replaces the game's own effect of its kind, with all parameters.</summary>
    public List<PostProcessingEffectData> effects = [];

    protected override void OnEnabled()
    {
        if (PostProcessingEffectsManager.Instance is { } manager) manager.Add(this);
        else Log.Warning($"[PostProcessingEffectApplier] {Object.Name} has no PostProcessingEffectsManager assigned — skipping.");
    }

    protected override void OnDisabled() => PostProcessingEffectsManager.Instance?.Remove(this);
}
