using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>Finds the drawing component of an object, in the world or in a window, by the name of the member to animate.</summary>
static class Looks
{
    /// <summary>The first drawing component with that member; "Alpha" is also the last part of a colour.</summary>
    public static bool Find(SceneObject on, string name, [NotNullWhen(true)] out Component? component,
        [NotNullWhen(true)] out Member? member)
    {
        for (int i = 0; i < on.Components.Count; i++)
            if (on.Components[i] is not Transform && Member.Of(on.Components[i].GetType(), name) is { IsOfEngine: true } found)
            {
                (component, member) = (on.Components[i], found);
                return true;
            }
        (component, member) = (null, null);
        return name == "Alpha" && Find(on, "Color.A", out component, out member);
    }

    /// <summary>A component by the name of its class or of a base class.</summary>
    public static Component? Named(SceneObject on, ReadOnlySpan<char> name)
    {
        for (int i = 0; i < on.Components.Count; i++)
            for (var type = on.Components[i].GetType(); type != typeof(Component); type = type!.BaseType)
                if (name.SequenceEqual(type!.Name)) return on.Components[i];
        return null;
    }

    static readonly Dictionary<string, Type> Common = new()
    {
        ["X"] = typeof(float), ["Y"] = typeof(float), ["Z"] = typeof(float), ["Turn"] = typeof(float), ["ScaleX"] = typeof(float),
        ["ScaleY"] = typeof(float), ["Active"] = typeof(bool), ["Alpha"] = typeof(float), ["Color"] = typeof(Color),
        ["Sprite"] = typeof(Sprite), ["Order"] = typeof(int),
    };

    /// <summary>The members that tracks usually animate.</summary>
    public static IEnumerable<string> Names => Common.Keys;

    /// <summary>The type of the value that a track of that name animates, or null when nothing has such a member.</summary>
    public static Type? TypeOf(string set)
    {
        if (Common.TryGetValue(set, out var type)) return type;
        int dot = set.IndexOf('.');
        if (dot > 0 && TypeIndex.Component(set[..dot]) is { } named) return Member.TypeOf(named, set[(dot + 1)..]);
        var own = typeof(Looks).Assembly.GetTypes().Where(typeof(Component).IsAssignableFrom);
        var kinds = own.Select(kind => kind.Name == set[..Math.Max(dot, 0)] ? Member.TypeOf(kind, set[(dot + 1)..])
            : Member.TypeOf(kind, set)).OfType<Type>().ToList();
        return kinds.Find(Member.IsNumber) ?? kinds.FirstOrDefault();
    }

    public static Vector3 PlaceOf(Transform it) =>
        Member.Of(it.GetType(), "Place.X") is { } x ? new(x.Read!(it), Member.Of(it.GetType(), "Place.Y")!.Read!(it), 0) : it.Position;

    public static void SetPlace(Transform it, Vector3 place)
    {
        if (Member.Of(it.GetType(), "Place.X") is { } x)
        {
            x.Write!(it, place.X);
            Member.Of(it.GetType(), "Place.Y")!.Write!(it, place.Y);
        }
        else it.Position = place with { Z = it.Position.Z };
    }
}
