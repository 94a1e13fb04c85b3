using System.Text;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Settings;

namespace Everglow.Start;

/// <summary>Shows the game's log inside the game.</summary>
public sealed class LogConsole : Component
{
    const int LongestLine = 400;

    public TextLabel? Output;
    public ScrollView? Scroll;

    readonly StringBuilder text = new();
    int shown = -1;

    protected override void OnEnabled() => shown = -1;

    protected override void OnLateUpdate()
    {
        if (shown == LogHistory.Version || !Output.IsAlive()) return;
        bool isNew = shown < 0, followed = Scroll.IsAlive() && Scroll.Position.Y < 0.01f;
        shown = LogHistory.Version;
        text.Clear();
        foreach (var line in LogHistory.Read())
        {
            if (text.Length > 0) text.Append('\n');
            text.Append(line.Level switch { LogLevel.Error => "<color=#FF9A86>", LogLevel.Warning => "<color=#FFC65C>",
                _ => "<color=#FFF6E2>" });
            text.Append($"{line.Time:HH:mm:ss} <noparse>");
            int length = Math.Min(line.Text.Length, LongestLine);
            text.Append(line.Text, 0, length).Replace("</noparse>", "", text.Length - length, length);
            if (length < line.Text.Length) text.Append("...");
            text.Append("</noparse></color>");
        }
        Output.Text = text.ToString();
        if (!Scroll.IsAlive() || !(isNew || followed)) return;
        Layout.Now((UiRect)Scroll.Transform);
        Scroll.Position = new(0, 0);
    }

    [Bindable]
    public void Clear() => LogHistory.Clear();

    [Bindable]
    public void Close() => SettingsManager.DebugOutputLog.Set(false, true, true, true);
}
