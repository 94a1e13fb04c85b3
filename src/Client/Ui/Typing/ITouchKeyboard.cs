namespace Everglow.Ui;

public enum KeyboardStatus { Visible, Done, Canceled, LostFocus }

/// <summary>What a phone's keyboard is opened for.</summary>
public sealed record KeyboardRequest(string Text, string Placeholder, bool IsSecret, bool HasSeveralLines, int Limit);

/// <summary>The keyboard that a phone draws over the screen.</summary>
public interface ITouchKeyboard
{
    /// <summary>Whether fields are typed into directly, without a line of the keyboard's own.</summary>
    bool EditsInPlace { get; }
    bool IsVisible { get; }
    /// <summary>The pixels that the system says it takes; 0 when it does not say.</summary>
    float Height { get; }
    /// <summary>What stands in its line.</summary>
    string Text { get; set; }
    KeyboardStatus Status { get; }

    void Open(KeyboardRequest request);
    void Close();

    /// <summary>Asks how many pixels at the bottom of the window are covered by the system; the answer comes later, on any thread.</summary>
    /// <exception cref="NotSupportedException">Nobody can tell.</exception>
    void MeasureGap(Action<int> answer);
}
