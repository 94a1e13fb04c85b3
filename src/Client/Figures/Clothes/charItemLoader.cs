using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Figures;

/// <summary>Loads an item that a humanoid wears.</summary>
public abstract class charItemLoader(HumanoidAvatar avatar) : assetLoader
{
    protected readonly HumanoidAvatar avt = avatar;
    protected readonly Entity player = avatar.character!;

    /// <summary>Tells staff in the chat, and players if it is their own figure.</summary>
    protected void SetChatAssetLoadMessage(string msg)
    {
        if (Entity.mainPlayer is { } viewer && (viewer.hasAccess(Access.Staff) || player == viewer)) ChatLines.Add(msg);
    }

    /// <summary>Tells the avatar that this part is ready; an exception there counts as a failure of the part.</summary>
    protected void Report(Action tell)
    {
        try { tell(); }
        catch (Exception error) { Error(error.ToString()); }
    }
}
