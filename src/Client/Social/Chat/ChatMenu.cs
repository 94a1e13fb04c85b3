using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>The menu of the chat: where one talks, how large the chat is, and the quick replies.</summary>
public sealed class ChatMenu : Component
{
    static readonly Color Active = new(0.9647059f, 0.7372549f, 0.254902f, 1), Disabled = new(0.66f, 0.66f, 0.66f, 1);

    /// <summary>Area, party and guild; small, medium, large and hidden.</summary>
    public List<Button> channels = [], sizes = [];
    [Required] public UIGamepadNav nav = null!;

    (int, ChatSize, bool, bool) painted = (-1, default, false, false);

    [Bindable] public void Toggle() => Object.IsActive = !Object.IsActive;
    [Bindable] public void Close() => Object.IsActive = false;

    protected override void OnEnabled()
    {
        Paint();
        this.OnCancel(Close);
        nav.SetButtons(nav.buttons, true);
        if (!GameInput.LeadsWindows) UIGamepadNav.Highlight(nav.SpatialSelection, false);
    }

    protected override void OnDisabled() => GameInput.Instance?.ReturnFromDialog();

    protected override void OnUpdate()
    {
        Paint();
        // Windows keep the controller by themselves, but this is a part of the HUD.
        if (LastUsedInputDevice.IsGamepad) GameInput.Instance?.KeepUIMap();
    }

    void Paint()
    {
        if (UIChat.Instance is not { } chat) return;
        var now = (chat.ChatFilterIndex, chat.CurrentSize, UIChat.FilterAvailable(UIChat.PartyFilter),
            UIChat.FilterAvailable(UIChat.GuildFilter));
        if (now == painted) return;
        painted = now;
        for (int i = 0; i < channels.Count; i++)
        {
            channels[i].Interactable = UIChat.FilterAvailable(i);
            Paint(channels[i], i == chat.ChatFilterIndex, UIChat.FilterColor(i));
        }
        for (int i = 0; i < sizes.Count; i++) Paint(sizes[i], i == (int)chat.CurrentSize, Active);
    }

    static void Paint(Button button, bool isChosen, Color chosen)
    {
        if (button.Object.GetBelow<TextLabel>(true) is { } label)
            label.Color = !button.Interactable ? Disabled : isChosen ? chosen : Color.White;
    }

    [Bindable] public void SetChannel(int index) => UIChat.Instance?.SetChatFilter(index);

    [Bindable]
    public void SetSize(int size)
    {
        UIChat.Instance?.SetSize((ChatSize)size);
        if (size == (int)ChatSize.Hidden) Close();
    }

    [Bindable]
    public void QuickChat()
    {
        Close();
        QuickReplyMenu.Toggle();
    }
}
