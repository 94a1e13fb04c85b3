namespace Everglow.Toolbox;

/// <summary>Does all that its template lists under one name, when an animation or a button asks for it.</summary>
[ForArchives]
public sealed class SpecialEventAction : Component
{
    public string actionName = "";
    public List<SpecialEventActionCommand> Commands = [];

    /// <param name="action">Of no account: animations give it for those who read them.</param>
    [Bindable]
    public void DoSpecialEvent(string action)
    {
        foreach (var command in Commands)
            if (command.commandName == actionName) command.Events.Raise();
    }
}

/// <summary>What belongs to a name, as listeners of its event.</summary>
[ForArchives]
public sealed class SpecialEventActionCommand : Component
{
    public string commandName = "";
    public Signal Events { get; } = new();
}
