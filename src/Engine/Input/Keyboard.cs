namespace Everglow.Engine.Input;

public sealed class Keyboard : Device;
