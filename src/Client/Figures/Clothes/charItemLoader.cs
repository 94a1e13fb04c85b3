using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Figures;

/// <summary>A loader for something that a person wears.</summary>
public abstract class charItemLoader(HumanoidAvatar avatar) : assetLoader
{
    protected readonly HumanoidAvatar avt = avatar;
    protected readonly Entity player = avatar.character!;

    /// <summary>Tells staff, and a player about the own character.</summary>
    protected void SetChatAssetLoadMessage(string msg)
    {
        if (Entity.mainPlayer is { } viewer && (viewer.hasAccess(30) || player == viewer)) ChatLines.Add(msg);
    }

    /// <summary>Tells the avatar that this part is ready; what fails there counts as a failure of the part.</summary>
    protected void Report(Action tell)
    {
        try { tell(); }
        catch (Exception error) { Error(error.ToString()); }
    }
}
