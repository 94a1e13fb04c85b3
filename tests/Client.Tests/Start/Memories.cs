using System.Reflection;
using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Entities;

namespace Everglow.Client.Tests.Start;

/// <summary>Searches the static fields of the game.</summary>
static class Memories
{
    const BindingFlags Own = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Each player and monster that a static field refers to, and how. Objects in the scene are skipped.</summary>
    public static Dictionary<Entity, string> OfEntities()
    {
        var found = new Dictionary<Entity, string>(ReferenceEqualityComparer.Instance);
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        var open = new Queue<(object It, string Path)>();
        foreach (var type in typeof(Main).Assembly.GetTypes())
            if (!type.ContainsGenericParameters) Open(null, type, type.Name);
        while (open.TryDequeue(out var next))
        {
            var (it, path) = next;
            if (it is string or MemberInfo or Assembly or Lifetime { IsDead: false } || !seen.Add(it)) continue;
            if (it is Entity entity) found.Add(entity, path);
            else if (it is Array all)
            {
                if (all.GetType().GetElementType()!.IsPrimitive) continue;
                foreach (object? one in all)
                    if (one != null) open.Enqueue((one, path));
            }
            else
                for (var type = it.GetType(); type != null; type = type.BaseType) Open(it, type, path);
        }
        return found;

        void Open(object? owner, Type type, string path)
        {
            foreach (var field in type.GetFields(Own | (owner == null ? BindingFlags.Static : BindingFlags.Instance)))
                if (!field.IsLiteral && !field.FieldType.IsPrimitive && !field.FieldType.IsPointer && field.GetValue(owner) is { } value)
                    open.Enqueue((value, $"{path}.{field.Name}"));
        }
    }
}
