namespace Everglow.Start;

public sealed class RequestFirstJoin() : Request("firstJoin", new List<string>());
public sealed class RequestLoadUser() : Request("LoadUser", new List<string>());
