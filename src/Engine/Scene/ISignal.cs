using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>What templates need of a signal, whatever it carries.</summary>
interface ISignal
{
    IReadOnlyList<StoredListener> Stored { get; }
    void AddStored(StoredListener listener);
    void Remove(Delegate listener);
}
