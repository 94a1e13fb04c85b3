/*
 * Offers a pool that hands out copies of one reference object and takes them back for reuse. Get
 * prefers a returned copy that is still alive and makes a new one only when there is none, so the
 * pool grows with demand; TextureCompositorOrtho starts it empty for its quads.
 */
namespace Everglow.Figures;

/// <summary>Small helpers that fit nowhere else.</summary>
public static class VorlanUtility
{
    /// <summary>Copies of an object that are reused.</summary>
    public sealed class ObjectPool<T> where T : Lifetime
    {
        readonly T? refObj;
        readonly Stack<T> available = new();
        readonly HashSet<T> used = [];

        public ObjectPool(T? refObj, int startingPoolSize)
        {
            this.refObj = refObj;
            if (refObj == null)
            {
                Log.Error("Object pool reference object is null! Type: " + typeof(T).Name);
                return;
            }
            for (int i = 0; i < startingPoolSize; i++) available.Push(Copy());
        }

        /// <summary>
        /// For a component the whole object is cloned, and the component of exactly the same type
        /// is picked from the clone. A null reference object ends in the exception.
        /// </summary>
        T Copy() => refObj switch
        {
            SceneObject it => (T)(Lifetime)it.Clone(it.Transform.Parent),
            Component it => (T)(Lifetime)it.Object.Clone(it.Transform.Parent).Components
                .First(component => component.GetType() == it.GetType()),
            _ => throw new InvalidOperationException("only objects and components can be copied"),
        };

        public T Get()
        {
            T? found = null;
            while (found == null && available.TryPop(out var free)) found = free.OrNull();
            found ??= Copy();
            used.Add(found);
            return found;
        }

        /// <summary>
        /// Call it once for each Get: the stack does not check for duplicates, and an object pushed
        /// twice would be handed to two users.
        /// </summary>
        public void Release(T obj)
        {
            used.Remove(obj);
            available.Push(obj);
            if (obj is not SceneObject it) return;
            it.Transform.Index = int.MaxValue;
            it.IsActive = false;
        }
    }
}
