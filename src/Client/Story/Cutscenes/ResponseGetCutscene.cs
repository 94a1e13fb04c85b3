namespace Everglow.Story;

/// <summary>Has the same command as <see cref="ResponseGetCinematic"/>, which handles the messages.</summary>
public sealed class ResponseGetCutscene : Response
{
    public CellData? cutsceneData;

    // Not public, so that it is not registered for messages.
    internal ResponseGetCutscene() => Cmd = "getCutscene";
}
