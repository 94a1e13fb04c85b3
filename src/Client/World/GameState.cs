namespace Everglow.World;

/// <summary>The state "Game"; the component <see cref="Game"/> beside it does the work.</summary>
public sealed class GameState : Component;
