using System.Runtime.CompilerServices;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.Social;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        ChatLines.Told.Add(static line => UIChat.sendMessage(line.Text, line.Channel));
        GameWindows.Cleared.Add(static () => UIChat.CallMobileChat());
        PlayerNames.Censor = static name => UIChatActions.Censor(name, false);
        Crowd.IsFriend = static it => Party.IsPartyMember(it.Name);
        EntityMovementUpdater.Jumped.Add(static () => UIChat.sendCommand("/jump"));
    }
}
