using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Story;

/// <summary>
/// Skips a cutscene while Cancel or the button itself is held, or at once if the player wants that.
/// On a phone the whole screen is the button.
/// </summary>
public sealed class Dialogger_SkipButton : Component, IPointerDown, IPointerUp, IPointerEnter
{
    const float Hold = 1, LeadIn = 2, Introduction = 4, Linger = 1;

    [Required] public CanvasGroup looks = null!;
    [Required] public Image radialBar = null!;
    [Required] public TextLabel buttonText = null!;

    /// <summary>Seconds for which it has been held, and for which it is still seen.</summary>
    float held, invisTimer;
    bool isPressed, hasBegun;

    /// <summary>Raised once, when it was held long enough.</summary>
    public Signal Skipped { get; } = new();

    static bool instantSkip => SettingsManager.SkipMode;
    static bool IsPhone => HUDManager.instance is { isMobile: true };

    /// <summary>Shows itself for a moment at the beginning of the first page.</summary>
    public void SkipButtonSetup()
    {
        buttonText.Text = instantSkip ? "Press to Skip" : "Hold to Skip";
        (hasBegun, held, invisTimer) = (true, 0, Introduction);
    }

    /// <summary>It has the press from its beginning, and counts how long it is held.</summary>
    protected override void OnEnabled() => this.OnCancel(static () => { });

    public void OnPointerDown(PointerEvent e) => isPressed = true;
    public void OnPointerUp(PointerEvent e) => isPressed = false;
    public void OnPointerEnter(PointerEvent e) => invisTimer = MathF.Max(invisTimer, Linger);

    bool IsHeld => !UIManager.IsAnyShown
        && (isPressed || this.HoldsCancel || IsPhone && InputManager.MouseLeftHeld);

    protected override void OnUpdate()
    {
        if (!hasBegun) return;
        bool isHeld = IsHeld;
        held = isHeld ? held + Clock.Delta : 0;
        float mobileLeadin = IsPhone ? LeadIn : 0, skipProgress = held <= mobileLeadin ? 0 : instantSkip ? 1
            : MathF.Min((held - mobileLeadin) / Hold, 1);
        invisTimer = held > mobileLeadin ? Linger : invisTimer - Clock.Delta;
        looks.Alpha = Math.Clamp(looks.Alpha + Clock.Delta * (invisTimer > 0 ? 8 : -4), 0, 1);
        if (radialBar.FillAmount != skipProgress) radialBar.FillAmount = skipProgress;
        if (skipProgress < 1) return;
        hasBegun = false;
        Skipped.Raise();
    }
}
