namespace Everglow.Social;

/// <summary>A chat command that the server adds.</summary>
public sealed class ServerCommandData
{
    public string? name;
    public string? desc;
    public int access;
    public string? cat;
    public string[]? aliases;
    public bool submit;
    public ServerParamData[]? prms;
    public bool tgt;
}

/// <summary>One parameter of such a command.</summary>
public sealed class ServerParamData
{
    public string? name;
    public string? desc;
    public bool req;
    public bool var;
    public string? src;
    public string? type;
    public bool quote;
}
