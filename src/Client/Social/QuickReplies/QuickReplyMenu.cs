using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>A phrase that can be sent with a click, or a group of them.</summary>
public sealed class QuickReply
{
    public string Label = "";
    /// <summary>What is sent, if it differs from the label.</summary>
    public string Message = "";
    public List<QuickReply> Children = [];
    /// <summary>Whether it is a group with a phrase for each server.</summary>
    public bool ListsServers;

    public bool IsGroup => Children.Count > 0 || ListsServers;
}

/// <summary>Phrases for the chat, in groups. Some accounts can chat in no other way.</summary>
[Window("UI/QuickReplyMenu")]
public sealed class QuickReplyMenu : UIWindow
{
    const string RootTitle = "Quick Replies", GroupSuffix = "...";

    [Required] public TextLabel titleLabel = null!;
    [Required] public SceneObject backButton = null!;
    [Required] public RowList list = null!;
    /// <summary>The phrases of the first page.</summary>
    public List<QuickReply> replies = [];

    readonly Stack<(string Title, List<QuickReply> Entries)> levels = new();

    public static void Toggle()
    {
        if (GameWindows.Find<QuickReplyMenu>() is { } open) GameWindows.Close(open.Object);
        else GameWindows.Open<QuickReplyMenu>();
    }

    protected override void init()
    {
        Hear(list.Pressed, Press);
        Push(RootTitle, replies);
    }

    void Push(string title, List<QuickReply> entries)
    {
        levels.Push((title, entries));
        Render();
    }

    void Render()
    {
        var (title, entries) = levels.Peek();
        titleLabel.Text = title;
        backButton.IsActive = levels.Count > 1;
        list.Show(entries,
            static (row, reply) => row.FindDeep("Text")!.Get<TextLabel>()!.Text = reply.Label + (reply.IsGroup ? GroupSuffix : ""));
        list.Selected = GameInput.LeadsWindows ? 0 : -1;
        list.ScrollTo(0);
        this.OnCancel(levels.Count > 1 ? Back : Leave);
    }

    void Press(int index)
    {
        var reply = levels.Peek().Entries[index];
        if (reply.ListsServers) Push(reply.Label, Servers(reply));
        else if (reply.IsGroup) Push(reply.Label, reply.Children);
        else
        {
            UIChat.Instance?.QuickReplySend(reply.Message == "" ? reply.Label : reply.Message);
            Leave();
        }
    }

    static List<QuickReply> Servers(QuickReply group) =>
        [.. (SessionState.LoginData?.servers
            ?? []).Select(server => new QuickReply { Label = server.Name + " server.", Message = $"{group.Label} {server.Name} server." })];

    [Bindable]
    public void Back()
    {
        if (levels.Count < 2) return;
        levels.Pop();
        Render();
    }

    [Bindable] public void Leave() => GameWindows.Close(Object);
}
