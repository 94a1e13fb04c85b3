namespace Everglow.Fight;

/// <summary>What the server says of a skill that was asked for.</summary>
public enum NodeStatusCode { Fail, Success, Pending, Header, Branch }
