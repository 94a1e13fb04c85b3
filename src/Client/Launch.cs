using Everglow.Engine.Resources;

namespace Everglow;

/// <summary>Starts the game in a world.</summary>
static class Launch
{
    public static void Start(Host host, StartOptions options, string? content)
    {
        _ = (options, content);
        Scenes.Load("UI/FirstScreen");
        host.RunFrame();
    }
}
