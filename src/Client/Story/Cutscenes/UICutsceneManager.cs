using Everglow.Audio;
using Everglow.Engine.Animation;
using Everglow.Engine.Audio;
using Everglow.Engine.Text;
using Everglow.Ui;

namespace Everglow.Story;

/// <summary>The root of an animated film. Its own animation calls these methods, alone or as an actor of a cutscene with pages.</summary>
[ForArchives]
public sealed class UICutsceneManager : Component
{
    const float FrameRate = 30;

    public Animator? anim;
    /// <summary>Groups of buttons, which the animation shows by their number.</summary>
    public UIObjectContainer? buttonLayers;
    public List<Sound> sounds = [];
    public SoundChannel soundChannel = SoundChannel.Cinematic;
    public bool skipNextFrameJump;
    /// <summary>Where speech bubbles appear.</summary>
    public Transform? bubblePoint;
    /// <summary>The figure in the film that looks like the player.</summary>
    public Animator? playerClone;

    Cinematic? Alone => Object.GetAbove<Cinematic>(true);
    CutsceneActor? Actor => Object.GetAbove<CutsceneActor>(true);
    Dialogger_Manager? Film => Actor?.film;

    protected override void OnCreated() => anim ??= Object.Get<Animator>();

    [Bindable]
    public void cutsceneEnd()
    {
        Film?.Finish();
        Alone?.EndPressed();
    }

    /// <summary>Waits for the player, or turns the page of the cutscene around it.</summary>
    [Bindable]
    public void cutscenePause()
    {
        if (Actor is { IsResuming: true }) return;
        if (anim != null) anim.Speed = 0;
        if (Film is { TurnsItself: true } pages) pages.NextPage();
        if (Alone is { } film) film.goOn.Object.IsActive = true;
    }

    /// <summary>Waits for the next page of the cutscene around it, unless a page has led to a moment of the animation.</summary>
    [Bindable]
    public void dialoggerPause(string label)
    {
        if (anim != null && Actor is { PlaysOn: false }) anim.Speed = 0;
    }

    [Bindable]
    public void cutsceneResume()
    {
        if (Alone is not { } film || anim is not { Speed: not 1 }) return;
        anim.Speed = 1;
        film.goOn.Object.IsActive = false;
        destroyBubbles();
    }

    [Bindable]
    public void cutsceneJumpToFrame(int frame)
    {
        if (Alone == null || skipNextFrameJump || anim?.Current is not { Clip: { } clip } now) return;
        float frames = MathF.Round(clip.Length * FrameRate);
        if (frames > 0) anim.Play(now.Name, frame / frames);
    }

    [Bindable] public void cutsceneShowButtonLayer(int layer) => ShowLayer(layer, true);
    [Bindable] public void cutsceneHideButtonLayer(int layer) => ShowLayer(layer, false);

    void ShowLayer(int layer, bool on)
    {
        if (Alone == null) return;
        if (layer >= 0 && layer < buttonLayers?.children.Length) buttonLayers.children[layer].IsActive = on;
        else Log.Warning($"{Object.Name} has no buttons {layer}");
    }

    [Bindable]
    public void soundPlayOneShot(int index, float volume)
    {
        if (Alone == null) return;
        if (index >= 0 && index < sounds.Count) AudioManager.Play(SoundRequest.For(sounds[index], soundChannel) with { Volume = volume });
        else Log.Warning($"{Object.Name} has no sound {index}");
    }

    /// <summary>Says something, until the film goes on.</summary>
    [Bindable]
    public void speechBubble(string text)
    {
        if (Alone is not { } film || Templates.Make("UI/Kit/Bubble", film.bubbles) is not { } bubble) return;
        if (bubble.GetBelow<TextLabel>() is { } label) label.Text = StringReplace.Replace(text);
        if (bubblePoint != null && film.Object.GetBelow<CutsceneView>() is { } view) view.PutOver(bubble, bubblePoint);
    }

    [Bindable] public void destroyBubbles() => Alone?.bubbles.ClearChildren();

    [Bindable] public void playCloneAnimation(string state) => playerClone?.Play(state);
}
