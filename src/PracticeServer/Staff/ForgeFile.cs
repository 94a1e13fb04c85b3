namespace Everglow.PracticeServer;

/// <summary>All of "forge.json".</summary>
sealed record ForgeFile(string about, Dictionary<string, string> families, Dictionary<string, string[]> steps,
    Dictionary<string, ForgeNode[]> headers, Dictionary<string, ForgeNode[]> helpers, Dictionary<string, ForgeNode[]> conditionals,
    Dictionary<string, ForgeNode[]> activators, JObject guides) : Entry;

sealed record ForgeNode(string Name, int ComponentType, string? Family, string Description, string? Color, int? ReturnType,
    string[]? Options);
