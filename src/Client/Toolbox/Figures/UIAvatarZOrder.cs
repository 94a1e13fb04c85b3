/*
 * Shifts the orders of the sprites found below its object, and can also set their layer and mask.
 * Execute does the work on a freshly collected list; setting test runs it once in the next update.
 * Cutscene mode shifts the orders and leaves all else alone.
 */
using Everglow.Engine.Graphics;

namespace Everglow.Toolbox;

/// <summary>Gives the sprites of a portrait sorting orders that fit its window.</summary>
[ForArchives]
public sealed class UIAvatarZOrder : Component
{
    readonly List<SpriteRenderer> sprites = [];

    /// <summary>Added to every order.</summary>
    public int zeroIndex;
    public int lowestZValue = 30000;
    public bool zeroOutFirst, test, changeSortingOrder, cutsceneMode, maskableSprites;
    public string sortingLayer = "UI";

    protected override void OnUpdate()
    {
        if (!test) return;
        test = false;
        Execute();
    }

    void Collect()
    {
        sprites.Clear();
        Object.GetAllBelow(sprites, true);
    }

    public void Execute()
    {
        Collect();
        // One above the largest short, so that any order in that range replaces it.
        int lowest = short.MaxValue + 1;
        foreach (var sprite in sprites) lowest = Math.Min(lowest, sprite.Order);
        if (cutsceneMode)
        {
            // The lowest order lands on zeroIndex and the distances stay: with a zeroIndex of 100,
            // 5 and 8 become 100 and 103.
            foreach (var sprite in sprites) sprite.Order += zeroIndex - lowest;
            return;
        }
        lowestZValue = zeroOutFirst ? Math.Min(lowestZValue, lowest) : zeroIndex;
        foreach (var sprite in sprites)
        {
            // Without zeroOutFirst, zeroIndex is simply added: 5 becomes 105.
            sprite.Order += zeroIndex - (zeroOutFirst ? lowestZValue : 0);
            if (changeSortingOrder) sprite.SortingLayer = sortingLayer;
            if (maskableSprites) sprite.Mask = MaskMode.Inside;
        }
        if (Transform.Scale.Z != 1) Transform.Scale = Transform.Scale with { Z = 1 };
    }

    public void ChangeCutsceneSortingLayer(string layer)
    {
        Collect();
        foreach (var sprite in sprites) sprite.SortingLayer = layer;
    }
}
