using Everglow.Engine.Text;

namespace Everglow.Toolbox;

/// <summary>A panel with a title and a text.</summary>
[ForArchives]
public sealed class MessageWindow : Component
{
    [Required] public TextLabel messageText = null!, headerText = null!;

    public void Show(bool b) => Object.IsActive = b;
    public void SetMessageText(string msg, string title) => (messageText.Text, headerText.Text) = (msg, title);
}
