namespace Everglow.Story;

/// <summary>Shares its command with <see cref="ResponseGetCinematic"/>, which gets the messages.</summary>
public sealed class ResponseGetCutscene : Response
{
    public CellData? cutsceneData;

    // Not public, so that it takes no messages.
    internal ResponseGetCutscene() => Cmd = "getCutscene";
}
