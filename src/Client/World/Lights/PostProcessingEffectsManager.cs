using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Gives the game's screen effects the changes of the present room and the bloom that the player chose.</summary>
[LooksOnly]
public sealed class PostProcessingEffectsManager : Component
{
    static PostProcessingEffectsManager? current;

    readonly List<PostProcessingEffectApplier> appliers = [];
    PostVolume? volume;
    PostProfile sourceProfile = new();
    bool isCutscene;

    public static PostProcessingEffectsManager? Instance => current.OrNull();

    /// <summary>The strength of the bloom by the player's setting; below 0 while nobody knows it.</summary>
    public static Func<float> PlayerBloomIntensity { get; set; } = static () => -1;

    protected override void OnCreated()
    {
        if (!current.IsAlive()) current = this;
        volume = Object.Get<PostVolume>();
        sourceProfile = volume?.Profile ?? sourceProfile;
        ApplyAllEffects();
    }

    internal void Add(PostProcessingEffectApplier applier)
    {
        appliers.Add(applier);
        ApplyAllEffects();
    }

    internal void Remove(PostProcessingEffectApplier applier)
    {
        bool wasShown = appliers.Count > 0 && appliers[^1] == applier;
        appliers.Remove(applier);
        if (wasShown) ApplyAllEffects();
    }

    /// <summary>
    /// Kinds of effects that any of the rooms wants to leave out are off while a film plays. All others stay as they are, also the bloom.
    /// </summary>
    public void SetCutsceneActive(bool isPlaying)
    {
        isCutscene = isPlaying;
        if (appliers.Count == 0) return;
        foreach (var data in appliers.SelectMany(static it => it.effects))
            if (data is { disableDuringCutscenes: true, Kind: { } kind }) SetEffectEnabled(kind, data.IsOn && !isPlaying);
        if (PlayerBloomIntensity() == 0) SetEffectEnabled(PostEffectKind.Bloom, false);
    }

    PostEffect? FindOverride(PostEffectKind kind) => volume?.Profile?.Find(kind);

    /// <summary>Gives the bloom exactly the strength that the player chose.</summary>
    public void ApplyPlayerBloom()
    {
        if (FindOverride(PostEffectKind.Bloom) is not { } bloom || PlayerBloomIntensity() is not (>= 0 and var chosen)) return;
        bloom.IsOn = true;
        SetBloomIntensity(bloom, chosen, chosen);
    }

    static void SetBloomIntensity(PostEffect bloom, float intensity, float ceiling)
    {
        if (ceiling <= 0) bloom.IsOn = false;
        else bloom.Get(PostParameterName.Intensity).Number = intensity;
    }

    void ApplyAllEffects()
    {
        ResetToDefault();
        if (appliers.Count == 0) return;
        foreach (var data in appliers[^1].effects) ApplyEffect(data);
        if (isCutscene) SetCutsceneActive(true);
    }

    /// <summary>Shows a copy of an effect in place of the one of its kind, until the room or a film changes the effects.</summary>
    /// <returns>The copy; null if there is nothing to show.</returns>
    public PostEffect? ApplyEffect(PostEffect? effect)
    {
        if (effect?.Kind is not { } kind || volume?.Profile is not { } profile) return null;
        ResetEffect(kind);
        var copy = effect.Copy();
        profile.Effects.Add(copy);
        ClampBloomToPlayerSetting(copy);
        return copy;
    }

    /// <summary>Like <see cref="ApplyEffect"/>, but an effect of that kind that is shown already stays the same object.</summary>
    public PostEffect? ModifyEffect(PostEffect? effect)
    {
        if (effect?.Kind is not { } kind || FindOverride(kind) is not { } shown) return ApplyEffect(effect);
        (shown.IsOn, shown.Parameters) = (effect.IsOn, effect.Copy().Parameters);
        ClampBloomToPlayerSetting(shown);
        return shown;
    }

    /// <summary>Takes the effect of that kind away, the game's own too, until the room or a film changes the effects.</summary>
    public void ResetEffect(PostEffectKind kind) => volume?.Profile?.Effects.RemoveAll(effect => effect.Kind == kind);

    /// <summary>Switches the effect of that kind, until the room or a film changes the effects.</summary>
    public void SetEffectEnabled(PostEffectKind kind, bool isOn)
    {
        if (FindOverride(kind) is { } shown) shown.IsOn = isOn;
    }

    /// <summary>Shows the game's own effects only, until the room or a film changes them.</summary>
    public void ResetToDefault()
    {
        if (volume == null) return;
        volume.Profile = sourceProfile.Copy();
        ApplyPlayerBloom();
    }

    /// <summary>A room may glow less than the player chose, never more.</summary>
    static void ClampBloomToPlayerSetting(PostEffect effect)
    {
        if (effect.Kind != PostEffectKind.Bloom || PlayerBloomIntensity() is not (>= 0 and var most)) return;
        SetBloomIntensity(effect, MathF.Min(effect.Number(PostParameterName.Intensity, most), most), most);
    }
}
