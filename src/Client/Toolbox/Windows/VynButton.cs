using Everglow.Engine.Text;

namespace Everglow.Toolbox;

/// <summary>Something that a button sends.</summary>
public interface GenericMessage
{
    string getCommand();
    void send();
}

/// <summary>Something that can keep a button from sending.</summary>
public interface Lock
{
    bool isLocked();
    string Message();
}

/// <summary>Sends its messages when it is clicked, unless a lock prevents it.</summary>
[ForArchives]
public class VynButton : Component
{
    readonly HashSet<GenericMessage> messages = [];

    public TextLabel? buttonText { get; private set; }
    [CodeOnly] public HashSet<Lock> locks { get; } = [];

    protected virtual void init() { }

    protected override void OnStart()
    {
        buttonText = Object.GetBelow<TextLabel>();
        init();
    }

    public void updateText(string text)
    {
        if (buttonText.IsAlive()) buttonText.Text = text;
    }

    public void addMessage(GenericMessage message) => messages.Add(message);

    [Bindable]
    public void clicked()
    {
        foreach (var held in locks)
            if (held.isLocked()) return;
        foreach (var message in messages) message.send();
    }
}
