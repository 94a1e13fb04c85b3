using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Begins an attack that is played on the ground; the server hears of it when it is over.</summary>
static class TileNodes
{
    public static List<string> Begin<T>(string monster, JObject request, long requestTS) where T : TileGame, new()
    {
        TileGame.Begin<T>(monster, request);
        return [];
    }
}
