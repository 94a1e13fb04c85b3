using System.Text;
using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Input;

namespace Everglow.Staff;

/// <summary>Lists all playing sounds with their channel and volume. Control and F9 switch it on and off.</summary>
public sealed class VoiceMonitor : Component
{
    [Required] public SceneObject Panel = null!;
    [Required] public TextLabel Label = null!;

    readonly StringBuilder text = new();

    protected override void OnUpdate()
    {
        if (InputManager.CtrlHeld && InputManager.KeyPressedThisFrame(Key.F9)) Panel.IsActive = !Panel.IsActive;
        if (!Panel.IsActive) return;
        text.Clear();
        text.Append($"{AudioManager.Count(SoundChannel.Master)} voices");
        foreach (var player in ChannelPlayer.Live) Add(player);
        Label.Text = text.ToString();
    }

    void Add(ChannelPlayer player)
    {
        string name = player.Clip?.Name ?? "nothing";
        float seconds = player.Source.Sample / (float)(player.Clip?.Rate ?? Mixer.Rate);
        text.Append($"\n{player.Channel,-12} {name[(name.LastIndexOf('/') + 1)..],-26} {player.Source.Volume * 100,3:0}% {seconds,5:0.0} "
            + $"s  {StateOf(player)}");
    }

    static string StateOf(ChannelPlayer player) =>
        player.IsFadingOut ? "ends" : player.IsSuspended ? "waits beneath" : player.AwaitingClaim ? "may go on"
            : player.IsWaitingToStart ? "begins" : player.QueueLength > 0 ? $"{player.QueueLength} to follow" : "";
}
