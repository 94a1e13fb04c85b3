using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>Finds what an object shows by the names of its members, whether it stands in the world or in a window.</summary>
static class Looks
{
    /// <summary>The first component that draws with such a member; "Alpha" is also the last part of a colour.</summary>
    public static bool Find(SceneObject on, string name, [NotNullWhen(true)] out Component? component, [NotNullWhen(true)] out Member? member)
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
