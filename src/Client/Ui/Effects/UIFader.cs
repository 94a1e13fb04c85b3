using Everglow.Engine.Animation;

namespace Everglow.Ui;

/// <summary>Darkens the game behind windows, and fades the whole screen to black and back.</summary>
[LooksOnly]
public sealed class UIFader : Component
{
    const float TimerSpeed = 20;

    /// <summary>Raised when the screen is black and the dialog popup has to close.</summary>
    public static Signal DialogGone { get; } = new();

    /// <summary>The dark background of windows, then the black screen.</summary>
    public Animator[] Faders = [];
    /// <summary>Whether a fade back from black is still due.</summary>
    public bool fadeCalled;
    public float fadeTimer;
    public int fadeNum;
    public string fadeAction = "";
    /// <summary>The last trigger of each fader.</summary>
    [CodeOnly] public readonly string[] lastFadeWas = ["", ""];

    static bool IsDark(string trigger) => trigger is nameof(FadeIn) or nameof(FadeToBlack) or nameof(StartBlack);

    void Fade(int num, string trigger, bool isLogged = true)
    {
        if (isLogged) Log.Info(trigger);
        // Fading out a screen that is not dark would first darken it for a moment. Only a new scene may begin dark.
        bool changes = IsDark(trigger) != IsDark(lastFadeWas[num]) || lastFadeWas[num] == "" && trigger == nameof(FadeFromBlack);
        if (changes) Faders[num].Trigger(trigger);
        lastFadeWas[num] = trigger;
    }

    [Bindable] public void FadeToBlack(int num) => Fade(num, nameof(FadeToBlack));
    [Bindable] public void FadeFromBlack(int num) => Fade(num, nameof(FadeFromBlack));
    [Bindable] public void FadeIn(int num) => Fade(num, nameof(FadeIn), false);
    [Bindable] public void FadeOut(int num) => Fade(num, nameof(FadeOut));
    [Bindable] public void StartBlack(int num) => Fade(num, nameof(StartBlack), false);

    /// <summary>Fades to black, and back after a while.</summary>
    /// <param name="time">The time until it fades back, in twentieths of a second.</param>
    /// <param name="num">The index of the fader.</param>
    /// <param name="action">What to do while the screen is black: "closeApop", or empty.</param>
    public void FadeToThenFromBlack(int time, int num, string action)
    {
        FadeToBlack(num);
        (fadeNum, fadeCalled, fadeAction, fadeTimer) = (num, true, action, time);
    }

    protected override void OnUpdate()
    {
        if (!fadeCalled) return;
        if (fadeTimer > 0) fadeTimer -= TimerSpeed * Clock.Delta;
        else if (fadeAction == "")
        {
            FadeFromBlack(fadeNum);
            fadeCalled = false;
        }
        else if (fadeAction == "closeApop")
        {
            DialogGone.Raise();
            fadeAction = "";
        }
    }

    /// <summary>Removes the dialog popup after a delay; the caller that closes it runs this routine.</summary>
    public IEnumerator<Wait> DestroyApop()
    {
        yield return Wait.Seconds(0.01f);
        DialogGone.Raise();
    }
}
