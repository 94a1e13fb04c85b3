namespace Everglow.Fight;

/// <summary>The server's answer to a request for a skill.</summary>
public enum NodeStatusCode { Fail, Success, Pending, Header, Branch }
