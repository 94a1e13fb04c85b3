using System.Collections;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

public sealed partial class SceneObject
{
    /// <summary>Copies the object with its children, components and everything that a template can set.</summary>
    /// <remarks>References inside the tree point into the copy.</remarks>
    public SceneObject Clone(Transform? parent = null, bool active = true)
    {
        CallDepth.EnterCopy(name, Origin, parent.OrNull(), Transform.LevelsBelow());
        try { return Copy(parent, active); }
        finally { CallDepth.Leave(); }
    }

    SceneObject Copy(Transform? parent, bool active)
    {
        var to = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copied = Host.Current.Borrow();
        // A clone inside its own original is attached when it is complete, or it would contain copies of itself.
        bool isInside = parent?.IsBelow(Transform) == true;
        var copy = CopyShape(name + "(Clone)", isInside ? null : parent.OrNull(), false, to, copied);
        // In the same order as in templates: references, then values, then listeners.
        foreach (var component in copied) CopyFields(component, (Component)to[component], to, true);
        foreach (var component in copied) CopyFields(component, (Component)to[component], to, false);
        foreach (var component in copied) CopyListeners(component, (Component)to[component], to);
        foreach (var component in copied) Template.Finish((Component)to[component]);
        Host.Current.Return(copied);
        if (isInside) copy.Transform.SetParent(parent, false);
        copy.Switch(active);
        return copy;
    }

    SceneObject CopyShape(string name, Transform? parent, bool active, Dictionary<object, object> to, List<Component> copied)
    {
        var copy = new SceneObject(name, parent, active) { Tag = tag, Layer = Layer, Origin = Origin };
        to[this] = copy;
        if (Transform.GetType() != typeof(Transform)) copy.Add(Transform.GetType());
        copy.Transform.CopyPlace(Transform);
        to[Transform] = copy.Transform;
        for (int i = 1; i < components.Length; i++)
        {
            to[components[i]] = copy.Add(components[i].GetType());
            copied.Add(components[i]);
        }
        foreach (var child in Transform.ChildList)
            child.Object.CopyShape(child.Object.name, copy.Transform, child.Object.active, to, copied);
        if (WaitsForStart) Host.Current.Hide(copy);
        return copy;
    }

    static void CopyFields(Component from, Component into, Dictionary<object, object> to, bool references)
    {
        foreach (var member in Members.Of(from.GetType()).All)
        {
            if (member.IsReference != references) continue;
            try
            {
                if (member.IsPlain) member.Copy(from, into);
                else member.Set(into, Translate(member.Get(from), to));
            }
            catch (Exception error) { Host.Report(into, member.Name, error); }
        }
    }

    static void CopyListeners(Component from, Component into, Dictionary<object, object> to)
    {
        var members = Members.Of(from.GetType());
        if (!members.HasSignals) return;
        foreach (string name in members.SignalNames)
            if (members.Signal(from, name) is { Stored.Count: > 0 } signal)
                foreach (var listener in signal.Stored)
                    members.Signal(into, name)?.AddStored(listener.For(value => Translate(value, to)));
    }

    static object? Translate(object? value, Dictionary<object, object> to)
    {
        if (value is null or string || value.GetType().IsValueType) return value;
        if (value is Lifetime) return to.GetValueOrDefault(value, value);
        if (value is Array array)
        {
            var copy = (Array)array.Clone();
            for (int i = 0; i < copy.Length; i++) copy.SetValue(Translate(copy.GetValue(i), to), i);
            return copy;
        }
        if (value is IList list && ValueReader.EntryType(value.GetType()) != null)
        {
            var copy = (IList)Activator.CreateInstance(value.GetType())!;
            foreach (object? entry in list) copy.Add(Translate(entry, to));
            return copy;
        }
        if (!Members.AreRecords(value.GetType()) || Catalog.IsShared(value)) return value;
        object record = Activator.CreateInstance(value.GetType())!;
        foreach (var member in Members.Of(value.GetType()).All) member.Set(record, Translate(member.Get(value), to));
        return record;
    }
}
