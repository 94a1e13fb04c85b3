using Everglow.Engine.Platform;

namespace Everglow.Ui;

/// <summary>Measures how much of the screen the phone's keyboard covers, and stores it for the next time.</summary>
public sealed class UIKeyboardHeight : Component
{
    const int FramesBetweenBaselines = 30, Unknown = -1;

    public int framesBetweenSamples = 4;
    /// <summary>The expected share of the screen before the first measurement.</summary>
    public float fallbackHeightRatio = 0.58f;
    /// <summary>How long a height must stay the same to be used, and after which time the present one is used anyway, in seconds.</summary>
    public float settleSeconds = 0.25f, maxSettleSeconds = 1;
    /// <summary>Changes up to this many pixels are ignored.</summary>
    public int settleTolerancePixels = 8;

    // Written by a thread of the system.
    volatile int reportedGap = Unknown, closedGapBaseline = Unknown;
    volatile bool queryPending;

    bool nativeFailed;
    int frameCounter, candidateHeight = Unknown, rememberedHeight = Unknown, rememberedForScreenHeight = Unknown;
    float candidateStableFor, openFor;

    /// <summary>The height that the keyboard covers now, in pixels.</summary>
    public int HeightPixels { get; private set; }
    public bool IsOpen => HeightPixels > 0;
    /// <summary>The height to keep free, in pixels; it does not change while the keyboard slides in.</summary>
    public int StableHeightPixels { get; private set; }
    public bool IsSettled { get; private set; }
    public int ExpectedHeightPixels => RememberedHeight();

    protected override void OnEnabled()
    {
        (reportedGap, closedGapBaseline, queryPending) = (Unknown, Unknown, false);
        Reset();
    }

    protected override void OnDisabled() => Reset();

    void Reset() =>
        (IsSettled, HeightPixels, StableHeightPixels, candidateStableFor, openFor, candidateHeight) = (false, 0, 0, 0, 0, Unknown);

    protected override void OnLateUpdate()
    {
        int frame = frameCounter++;
        if (TouchKeyboard.Device is { IsVisible: true } keyboard)
        {
            if (frame % Math.Max(framesBetweenSamples, 1) == 0) RequestMeasurement(keyboard, false);
            HeightPixels = ResolveHeight(keyboard);
            UpdateStableHeight();
            return;
        }
        Reset();
        if (frame % FramesBetweenBaselines == 0 && TouchKeyboard.Device is { } closed) RequestMeasurement(closed, true);
    }

    void RequestMeasurement(ITouchKeyboard keyboard, bool asBaseline)
    {
        if (nativeFailed || queryPending) return;
        queryPending = true;
        try
        {
            keyboard.MeasureGap(gap =>
            {
                if (asBaseline) closedGapBaseline = gap;
                else reportedGap = gap;
                queryPending = false;
            });
        }
        catch (Exception error)
        {
            Log.Warning("UIKeyboardHeight: native keyboard measurement unavailable, using fallback. " + error.Message);
            (nativeFailed, queryPending) = (true, false);
        }
    }

    int ResolveHeight(ITouchKeyboard keyboard)
    {
        // Bars of the system that are there without the keyboard too are subtracted.
        int gap = reportedGap, baseline = closedGapBaseline;
        if (!nativeFailed && gap >= 0 && baseline >= 0 && gap > baseline) return gap - baseline;
        return keyboard.Height > 1 ? Num.Round(keyboard.Height) : Fallback;
    }

    int Fallback => Num.Round(fallbackHeightRatio * Screen.Height);

    void UpdateStableHeight()
    {
        openFor += Clock.UnscaledDelta;
        if (candidateHeight == Unknown || Math.Abs(HeightPixels - candidateHeight) > settleTolerancePixels)
            (candidateHeight, candidateStableFor) = (HeightPixels, 0);
        else candidateStableFor += Clock.UnscaledDelta;
        if (candidateStableFor >= settleSeconds || !IsSettled && openFor >= maxSettleSeconds) Settle();
        else if (!IsSettled) StableHeightPixels = RememberedHeight();
    }

    void Settle()
    {
        (IsSettled, StableHeightPixels) = (true, candidateHeight);
        if (candidateHeight <= 0
            || rememberedForScreenHeight == Screen.Height && Math.Abs(rememberedHeight - candidateHeight) <= settleTolerancePixels)
            return;
        (rememberedHeight, rememberedForScreenHeight) = (candidateHeight, Screen.Height);
        Store.SetInt(KeyFor(Screen.Height), candidateHeight);
    }

    int RememberedHeight()
    {
        if (rememberedForScreenHeight != Screen.Height)
            (rememberedHeight, rememberedForScreenHeight) = (Store.GetInt(KeyFor(Screen.Height)) ?? Unknown, Screen.Height);
        return rememberedHeight > 0 ? rememberedHeight : Fallback;
    }

    static string KeyFor(int screenHeight) => "UIKeyboardHeight_" + screenHeight.ToString();
}
