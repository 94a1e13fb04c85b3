namespace Everglow.Start;

// Signing in, the player's own values and looks.

public sealed class RequestFirstJoin() : Request("firstJoin", new List<string>());
public sealed class RequestLoadUser() : Request("LoadUser", new List<string>());


