namespace Everglow.Ui;

public enum KeyboardStatus { Visible, Done, Canceled, LostFocus }

/// <summary>The settings with which a phone's keyboard is opened.</summary>
/// <param name="IsName">Whether the text is a name, which begins with a capital letter.</param>
/// <param name="ShowsText">Whether it repeats the text in a line of its own; not for a field that stays in sight above it.</param>
public sealed record KeyboardRequest(
    string Text, string Placeholder, bool IsSecret, bool HasSeveralLines, int Limit, bool IsName = false, bool ShowsText = true);

/// <summary>The keyboard that a phone draws over the screen.</summary>
public interface ITouchKeyboard
{
    /// <summary>Whether fields are edited directly, so that the keyboard has no line of its own.</summary>
    bool EditsInPlace { get; }
    bool IsVisible { get; }
    /// <summary>Its height in pixels as the system reports it; 0 if it does not.</summary>
    float Height { get; }
    /// <summary>The text in its line.</summary>
    string Text { get; set; }
    KeyboardStatus Status { get; }

    void Open(KeyboardRequest request);
    void Close();

    /// <summary>
    /// Measures how many pixels at the bottom of the window are covered by the system; the callback runs later, on any thread.
    /// </summary>
    /// <exception cref="NotSupportedException">The system cannot measure it.</exception>
    void MeasureGap(Action<int> answer);
}
