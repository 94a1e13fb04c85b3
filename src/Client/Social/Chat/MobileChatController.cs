using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Settings;
using Everglow.Ui;
using Screen = Everglow.Engine.Platform.Screen;

namespace Everglow.Social;

public enum MobileChatState { Collapsed, Expanded, Hidden, Typing, Medium }

/// <summary>
/// Sizes the chat on a phone: one or more lines between the thumbs, and a wide panel over the keyboard while the player writes.
/// </summary>
public sealed class MobileChatController : Component
{
    const int KeyboardCloseGraceFrames = 30;
    const float FeedPadding = 14;
    /// <summary>The width on either side that belongs to a thumb.</summary>
    const float ThumbRoom = 660, ThumbRoomOnTablet = 600;

    [Required] public UIChat chat = null!;
    [Required] public UiRect panel = null!, feed = null!;
    /// <summary>Shown only while the player writes.</summary>
    [Required] public SceneObject inputRow = null!;
    [Required] public Image dimBackdrop = null!;
    [Required] public SceneObject cycleButton = null!;
    public UIKeyboardHeight? keyboard;
    public int collapsedLines = 1, mediumLines = 3, expandedLines = 6, typingMaxLines = 6, typingMinLines = 2;
    public float inputRowHeight = 64, typingTopMargin = 40, typingSideMargin = 16, typingFontScale = 1.3f, typingWidthScale = 2.6f;

    Vector2 restPlace, restSize, feedMin, feedMax;
    float normalFontSize, fullScale;
    bool keyboardSeenWhileTyping;
    int keyboardClosedFrames;
    MobileChatState stateBeforeTyping;

    [CodeOnly] public MobileChatState State { get; private set; }
    public bool IsWriting => State == MobileChatState.Typing;

    protected override void OnCreated() =>
        (restPlace, restSize, feedMin, feedMax, normalFontSize, fullScale) = (panel.Place, panel.Size, feed.OffsetMin, feed.OffsetMax,
            chat.textField.Size, Transform.Scale.X);

    protected override void OnEnabled()
    {
        NativeKeyboardHint.Attach(chat.inputText, "Say something")!.isAbove = true;
        SetState(MobileChatState.Collapsed);
    }

    public void SetState(MobileChatState next)
    {
        if (IsWriting && next != MobileChatState.Typing)
        {
            chat.inputText.Deactivate();
            UiEvents.Selected = null;
        }
        State = next;
        inputRow.IsActive = IsWriting;
        cycleButton.IsActive = !IsWriting;
        dimBackdrop.Enabled = IsWriting;
        panel.Object.IsActive = next != MobileChatState.Hidden;
        (keyboardSeenWhileTyping, keyboardClosedFrames) = (false, 0);
        this.Hold(IsWriting ? Held.Joystick : Held.Nothing);
        chat.ChangeTextSize(normalFontSize * (IsWriting ? typingFontScale : 1));
        chat.ShowWhole(next != MobileChatState.Collapsed);
        feed.OffsetMin = feedMin with { Y = feedMin.Y + (IsWriting ? inputRowHeight : 0) };
        feed.OffsetMax = IsWriting ? feedMax with { X = -feedMin.X } : feedMax;
        Fit();
    }

    [Bindable]
    public void BeginTyping()
    {
        if (!IsWriting)
        {
            stateBeforeTyping = State == MobileChatState.Hidden ? MobileChatState.Expanded : State;
            SetState(MobileChatState.Typing);
        }
        chat.inputText.Activate();
    }

    [Bindable]
    public void EndTyping()
    {
        if (IsWriting) SetState(stateBeforeTyping);
    }

    protected override void OnUpdate()
    {
        if (!IsWriting || !keyboard.IsAlive()) return;
        keyboardSeenWhileTyping |= keyboard.IsOpen;
        // Before a question it closes too, but the line goes on afterwards.
        keyboardClosedFrames = keyboard.IsOpen || TextInput.Waiting == chat.inputText ? 0 : keyboardClosedFrames + 1;
        if (keyboardSeenWhileTyping && keyboardClosedFrames >= KeyboardCloseGraceFrames) EndTyping();
    }

    protected override void OnLateUpdate()
    {
        if (Transform.Parent is UiRect { Size.X: > 0 } screen)
        {
            float thumb = screen.Size.X < screen.Size.Y * SettingsManager.TabletAspectThreshold ? ThumbRoomOnTablet : ThumbRoom;
            float scale = MathF.Min(fullScale, (screen.Size.X - 2 * thumb) / restSize.X);
            if (!Num.Near(scale, Transform.Scale.X)) Transform.Scale = new(scale, scale, 1);
        }
        if (IsWriting) Fit();
    }

    float FeedHeightForLines(int lines) => FeedPadding + lines * chat.LinePitch;

    /// <summary>How much of the screen the keyboard covers; while it opens, as much as the last time.</summary>
    float KeyboardPixels() =>
        !keyboard.IsAlive() ? 0 : keyboard.StableHeightPixels > 0 ? keyboard.StableHeightPixels : keyboard.ExpectedHeightPixels;

    void Fit()
    {
        int lines = State switch { MobileChatState.Collapsed => collapsedLines, MobileChatState.Medium => mediumLines, _ => expandedLines };
        var (size, place) = (restSize with { Y = FeedHeightForLines(lines) }, restPlace);
        if (IsWriting)
        {
            // The parent has a scale of its own.
            var parent = (UiRect)panel.Parent!;
            parent.ScreenToLocal(Vector2.Zero, out var corner);
            parent.ScreenToLocal(Screen.Size, out var opposite);
            float unit = (opposite.Y - corner.Y) / Screen.Height, rest = parent.Area.Min.Y + restPlace.Y,
                floor = MathF.Max(corner.Y + KeyboardPixels() * unit, rest);
            size.X = MathF.Max(restSize.X, MathF.Min(restSize.X * typingWidthScale, opposite.X - corner.X - 2 * typingSideMargin));
            size.Y = MathF.Max(FeedHeightForLines(typingMinLines),
                MathF.Min(FeedHeightForLines(typingMaxLines), opposite.Y - typingTopMargin - floor - inputRowHeight)) + inputRowHeight;
            place.Y += floor - rest;
        }
        if (panel.SizeDelta == size && panel.Place == place) return;
        (panel.SizeDelta, panel.Place) = (size, place);
        chat.GetOverHereNOW();
    }
}
