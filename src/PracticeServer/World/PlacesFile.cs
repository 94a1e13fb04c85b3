namespace Everglow.PracticeServer;

enum MapType { Wild, Town, House }

/// <summary>All of "places.json".</summary>
sealed record PlacesFile(string about, Map[] maps, Dictionary<string, string> aliases, Soundtrack[] soundtracks) : Entry;

sealed record Map(string name, string DisplayName, int areaId, MapType intType, int Bundle, string PrefabName, int SoundtrackID,
    Dictionary<string, Cell> cells, bool perParty = false, float[][]? places = null, string[]? ways = null)
{
    public bool IsHouse => intType == MapType.House;

    /// <summary>The templates of a dungeon, which each have other ways through it; otherwise the only one.</summary>
    public string[] Templates => [PrefabName, .. ways ?? []];

    /// <summary>The position of a pad; an unknown one is that of the cell's "Spawn".</summary>
    public (float X, float Y) Pad(string cell, string pad)
    {
        var pads = cells[cell].pads;
        float[] at = pads.GetValueOrDefault(pad) ?? pads["Spawn"];
        return (at[0], at[1]);
    }

    /// <summary>Where people arrive in a cell when somebody stands on the pad.</summary>
    public float[][] Places(string cell) => cells[cell].places ?? places ?? [];
}

sealed record Cell(Dictionary<string, float[]> pads, string[] exits, float[][]? places = null);

sealed record Soundtrack(int SoundtrackID, string Name, string PrefabName, bool SafeToStream, string Artist, string SongName, string Album,
    string Tag, int Bundle) : Entry;
