using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Begins an attack with tiles on the ground; the server gets the result at its end.</summary>
static class TileNodes
{
    public static List<string> Begin<T>(string monster, JObject request, long requestTS) where T : TileGame, new()
    {
        TileGame.Begin<T>(monster, request);
        return [];
    }
}
