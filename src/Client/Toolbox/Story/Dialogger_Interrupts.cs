using Everglow.Story;

namespace Everglow.Toolbox;

/// <summary>Lets the animation of an actor hold the page of its cutscene until it is ready.</summary>
[ForArchives]
public sealed class Dialogger_Interrupts : Component
{
    [Bindable] public void StartInterrupt() => Set(true);
    [Bindable] public void StopInterrupt() => Set(false);

    void Set(bool holds)
    {
        if (Object.GetAbove<CutsceneActor>(true)?.film is { } film) film.interrupt = holds;
    }
}
