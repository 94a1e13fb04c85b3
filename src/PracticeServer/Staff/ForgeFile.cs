namespace Everglow.PracticeServer;

/// <summary>The kinds of rows that a node can have in the forge.</summary>
enum RowKind { Button, Field, Label, Helper, Condition, Trigger, Way, About, List, Ways }

enum ValueKind { Text, Number, Whole, YesNo }

/// <summary>All of "forge.json".</summary>
sealed record ForgeFile(string about, Dictionary<string, ForgeRow[]> headers, Dictionary<string, ForgeRow[]> nodes,
    Dictionary<string, ForgeRow[]> helpers, Dictionary<string, ForgeRow[]> conditionals, Dictionary<string, ForgeRow[]> activators,
    Dictionary<string, ForgeGuide> guides) : Entry;

sealed record ForgeRow(string Name, RowKind ComponentType = RowKind.Button, ValueKind ReturnType = ValueKind.Text,
    string? NameOverride = null, string? Description = null, string? Example = null, string[]? Options = null, bool AllowNulls = false,
    bool IsList = false, string? ShowIf = null, string? Piece = null, Dictionary<string, string>? Pieces = null, string[]? Accepts = null,
    string? Family = null, string? Guide = null);

sealed record ForgeGuide(string Title, string Body);
