namespace Everglow.Core.States;

/// <summary>The state "Game"; the component <see cref="Core.Game"/> beside it does the work.</summary>
public sealed class GameState : Component;
