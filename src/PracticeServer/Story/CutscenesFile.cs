namespace Everglow.PracticeServer;

/// <summary>All of "cutscenes.json".</summary>
sealed record CutscenesFile(string about, Dictionary<string, Cutscene> cutscenes, Dictionary<string, Cinematic> cinematics,
    Dictionary<string, Talk> talks,
    Dictionary<string, string> pictures, Dictionary<string, string> soundtracks) : Entry;

/// <summary>Two people talk, cell by cell.</summary>
sealed record Talk(int ID, int[] leftAvatarIDs, int[] rightAvatarIDs, TalkCell[] CellInstance) : Entry;

sealed record TalkCell(int cellOrder, bool showTop, string? topText, string? topName, string? topSub,
    bool showBottom, string? bottomText, string? bottomName, string? bottomSub, int leftAvatarID, int rightAvatarID) : Entry;

/// <summary>An animated film: a template of an archive.</summary>
sealed record Cinematic(int ID, string Name, string PrefabName, int Bundle) : Entry;

sealed record Cutscene(string? ID, string? cutsceneName, string? cutsceneDescription, int idCount, int boxCount, int trackCount,
    int sfxCount, JToken[]? completeActions, string[][] frames) : Entry;
