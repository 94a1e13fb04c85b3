using Everglow.Engine.Platform;

namespace Everglow.Toolbox;

/// <summary>Stores the position to which the player has moved an object, by its name.</summary>
public sealed class SaveUIPosition : Component
{
    [Bindable]
    public void SavePosition()
    {
        Store.SetFloat(Object.Name + "X", Transform.WorldPosition.X);
        Store.SetFloat(Object.Name + "Y", Transform.WorldPosition.Y);
        Store.Flush();
    }
}
