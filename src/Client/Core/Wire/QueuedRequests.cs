namespace Everglow.Core;

// Tellum sends these one after the other, because the server drops faster changes.

public sealed class RequestSavePrefs(string name, bool value) : Request("savePrefs", name, value ? "True" : "False");
public sealed class RequestSavePortrait(int frameId) : Request("savePortrait", frameId);
public sealed class RequestMachineInteraction(int questID, string machineName) : Request("machineInteract", questID, machineName);
