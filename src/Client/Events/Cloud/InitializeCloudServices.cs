namespace Everglow.Events;

/// <summary>Starts the cloud services together with the game.</summary>
public sealed class InitializeCloudServices : Component
{
    public string environment = EventsService.ServicesEnvironment;

    protected override async void OnStart()
    {
        try { await EventsService.Cloud.Start(environment); }
        catch (Exception) { }                      // the events start them again, and say why they cannot
    }
}
