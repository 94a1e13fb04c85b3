using Everglow.Engine.Animation;

namespace Everglow.Ui;

/// <summary>Darkens the game behind windows, and fades the whole screen to black and back.</summary>
[LooksOnly]
public sealed class UIFader : Component
{
    const float TimerSpeed = 20;

    /// <summary>Raised when all is black and the dialog popup shall be gone.</summary>
    public static Signal DialogGone { get; } = new();

    /// <summary>The darkness behind windows, then the black screen.</summary>
    public Animator[] Faders = [];
    /// <summary>A fade back from black that is still to come.</summary>
    public bool fadeCalled;
    public float fadeTimer;
    public int fadeNum;
    public string fadeAction = "";
    /// <summary>What each fader was last told.</summary>
    [CodeOnly] public readonly string[] lastFadeWas = ["", ""];

    static bool IsDark(string trigger) => trigger is nameof(FadeIn) or nameof(FadeToBlack) or nameof(StartBlack);

    void Fade(int num, string trigger, bool isLogged = true)
    {
        if (isLogged) Log.Info(trigger);
        // Clearing a clear screen would darken it for a moment first. A scene may begin in the dark.
        bool changes = IsDark(trigger) != IsDark(lastFadeWas[num]) || lastFadeWas[num] == "" && trigger == nameof(FadeFromBlack);
        if (changes) Faders[num].Trigger(trigger);
        lastFadeWas[num] = trigger;
    }

    [Bindable] public void FadeToBlack(int num) => Fade(num, nameof(FadeToBlack));
    [Bindable] public void FadeFromBlack(int num) => Fade(num, nameof(FadeFromBlack));
    [Bindable] public void FadeIn(int num) => Fade(num, nameof(FadeIn), false);
    [Bindable] public void FadeOut(int num) => Fade(num, nameof(FadeOut));
    [Bindable] public void StartBlack(int num) => Fade(num, nameof(StartBlack), false);

    /// <summary>Goes black, and back after some twentieths of a second.</summary>
    /// <param name="time">Twentieths of a second.</param>
    /// <param name="num">The fader.</param>
    /// <param name="action">Done while all is black: "closeApop", or nothing.</param>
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
            DeleteApop();
            fadeAction = "";
        }
    }

    /// <summary>Removes the dialog popup a moment later; for whoever closes it to run.</summary>
    public IEnumerator<Wait> DestroyApop()
    {
        yield return Wait.Seconds(0.01f);
        DeleteApop();
    }

    static void DeleteApop()
    {
        DialogGone.Raise();
        HUDManager.instance?.SetJoystickHidden(HUDManager.JoystickHider.Apop, false);
    }
}
