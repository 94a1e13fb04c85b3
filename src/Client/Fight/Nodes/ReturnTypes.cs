namespace Everglow.Fight;

/// <summary>When the answer to a node's question is sent.</summary>
public enum ReturnTypes { auto, manual, always }
