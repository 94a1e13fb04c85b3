namespace Everglow.Items;

public enum Elements { None, Fire, Metal, Earth, Water, Ice, Darkness, Light, Energy, Wind }
