using System.Runtime.CompilerServices;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Animation;

/// <summary>One animated value, looked up once, with its default.</summary>
struct Slot
{
    enum Kind : byte { None, X, Y, Z, Turn, ScaleX, ScaleY, Active, Number, Value }

    Kind kind;
    Transform? place;
    Component? component;
    Member? member;
    float restNumber, before;
    object? restValue;

    public readonly bool IsEmpty => kind == Kind.None;
    /// <summary>Whether the object or component that it animates has been destroyed.</summary>
    public readonly bool IsLost
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get => kind != Kind.None && (place is { IsDead: true } || component is { IsDead: true });
    }

    /// <summary>Finds the value below the root; when it is missing the slot does nothing.</summary>
    public static Slot Find(SceneObject root, string path, string set)
    {
        var slot = new Slot();
        if ((path == "" ? root : root.Find(path)) is not { } on) return slot;
        slot.kind = set switch
        {
            "X" => Kind.X, "Y" => Kind.Y, "Z" => Kind.Z, "Turn" => Kind.Turn, "ScaleX" => Kind.ScaleX, "ScaleY" => Kind.ScaleY,
            "Active" => Kind.Active, _ => Kind.None,
        };
        if (slot.kind != Kind.None) slot.place = on.Transform;
        else if (slot.FindMember(on, set)) slot.kind = slot.member!.Write != null ? Kind.Number : Kind.Value;
        slot.restNumber = slot.before = slot.Number;
        if (slot.kind == Kind.Value) slot.restValue = slot.member!.Get!(slot.component!);
        return slot;
    }

    bool FindMember(SceneObject on, string set)
    {
        int dot = set.IndexOf('.');
        if (dot > 0 && Looks.Named(on, set.AsSpan(0, dot)) is { } named)
        {
            (component, member) = (named, Member.Of(named.GetType(), set[(dot + 1)..]));
            if (member == null) Log.Warning($"{on.Path}: {named.GetType().Name} has no '{set[(dot + 1)..]}' to animate");
            return member != null;
        }
        return Looks.Find(on, set, out component, out member);
    }

    readonly float Number => kind switch
    {
        Kind.X => place!.Position.X,
        Kind.Y => place!.Position.Y,
        Kind.Z => place!.Position.Z,
        Kind.Turn => place!.Angles.Z,
        Kind.ScaleX => place!.Scale.X,
        Kind.ScaleY => place!.Scale.Y,
        Kind.Active => place!.Object.IsActive ? 1 : 0,
        Kind.Number => member!.Read!(component!),
        _ => 0,
    };

    /// <summary>Whether it can be interpolated.</summary>
    readonly bool IsSmooth =>
        kind is not (Kind.None or Kind.Active or Kind.Value) && (kind != Kind.Number || member!.Type == typeof(float));

    /// <summary>Stores the visible value as the start of the next blend.</summary>
    public void Hold()
    {
        if (IsSmooth && !IsLost) before = Number;
    }

    /// <param name="track">The track that animates it.</param>
    /// <param name="time">The time in the clip.</param>
    /// <param name="share">
    /// How far it has blended from the stored value; 1 is the track's value alone. What cannot be interpolated changes half-way.
    /// </param>
    public readonly void Show(Track track, float time, float share = 1)
    {
        if (kind == Kind.None) return;
        if (share < 1 && track.IsCurve && IsSmooth) Write(Between(track.NumberAt(time), share));
        else if (share < 0.5f) return;
        else if (kind == Kind.Value) Write(track.ValueAt(time));
        else Write(track.NumberAt(time));
    }

    public readonly void Rest(float share = 1)
    {
        if (kind == Kind.None) return;
        if (share < 1 && IsSmooth) Write(Between(restNumber, share));
        else if (share < 0.5f) return;
        else if (kind == Kind.Value) Write(restValue);
        else Write(restNumber);
    }

    /// <summary>Rotations blend the short way round.</summary>
    readonly float Between(float to, float share) =>
        before + (kind == Kind.Turn ? MathF.IEEERemainder(to - before, 360) : to - before) * share;

    readonly void Write(float value)
    {
        switch (kind)
        {
            case Kind.X: place!.Position = place.Position with { X = value }; break;
            case Kind.Y: place!.Position = place.Position with { Y = value }; break;
            case Kind.Z: place!.Position = place.Position with { Z = value }; break;
            case Kind.Turn: place!.Angles = place.Angles with { Z = value }; break;
            case Kind.ScaleX: place!.Scale = place.Scale with { X = value }; break;
            case Kind.ScaleY: place!.Scale = place.Scale with { Y = value }; break;
            case Kind.Active: place!.Object.IsActive = value > 0.5f; break;
            default: member!.Write!(component!, value); break;
        }
    }

    readonly void Write(object? value)
    {
        if (value == null ? !member!.Type.IsValueType : member!.Type.IsInstanceOfType(value)) member.Set!(component!, value);
    }
}
