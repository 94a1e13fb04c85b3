namespace Everglow.Forge;

/// <summary>An answer to a request of the forge: what has changed, or why nothing has.</summary>
public abstract class ForgeAnswer : Response
{
    /// <summary>The id of the changed skill; negative if there is none.</summary>
    public int Skill;
    /// <summary>The colleague who has changed it; null in an answer to a request of one's own.</summary>
    public string? By;
}

/// <summary>A request that the server carries out with a <typeparamref name="T"/>, or refuses.</summary>
public abstract class ForgeRequest<T> : Request<ForgeAnswer> where T : ForgeAnswer
{
    protected ForgeRequest(string c) : base(c) { }
    protected ForgeRequest(string c, params ReadOnlySpan<object?> parameters) : base(c, parameters) { }

    /// <summary>The skill that the answer must be about; negative if any will do.</summary>
    protected virtual int About => -1;

    public override bool IsAnswer(ForgeAnswer response) => response.By == null
        && (response is ResponseSfError || response is T && (About < 0 || response.Skill < 0 || response.Skill == About));
}
