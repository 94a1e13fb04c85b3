using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>The members of a signal that templates use, whatever its value type.</summary>
interface ISignal
{
    IReadOnlyList<StoredListener> Stored { get; }
    void AddStored(StoredListener listener);
    void Remove(Delegate listener);
}
