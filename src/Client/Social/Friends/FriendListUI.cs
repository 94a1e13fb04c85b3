using Everglow.Engine.Text;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>The window with friends, the guild and nearby players.</summary>
[Window("UI/FriendListUI")]
public sealed class FriendListUI : Component
{
    public enum Mode { Friends, Guild, Area }

    [Required] public TextLabel title = null!;
    Action? onClose;

    public static FriendListUI? Instance { get; private set; }
    public Mode CurrentMode { get; private set; }

    public void Setup(Mode mode, Action? onClose)
    {
        (CurrentMode, this.onClose) = (mode, onClose);
        title.Text = mode switch { Mode.Guild => "Guild", Mode.Area => "Who is near", _ => "Friends" };
    }

    protected override void OnEnabled() => Instance = this;

    protected override void OnDisabled()
    {
        if (Instance == this) Instance = null;
    }

    [Bindable] public void Close() => onClose?.Invoke();
}
