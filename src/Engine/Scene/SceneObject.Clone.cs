using System.Collections;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

public sealed partial class SceneObject
{
    /// <summary>Copies the tree with its components and everything that a template may set. References inside the tree point into the copy.</summary>
    public SceneObject Clone(Transform? parent = null, bool active = true)
    {
        var to = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copy = CopyShape(parent, false, to);
        copy.Name = name + "(Clone)";
        foreach (var (from, made) in to)
            if (from is Component component) CopyFields(component, (Component)made, to);
        foreach (var (from, made) in to)
            if (from is Component) ((Component)made).OnFieldsRead();
        copy.IsActive = active;
        return copy;
    }

    SceneObject CopyShape(Transform? parent, bool active, Dictionary<object, object> to)
    {
        var copy = new SceneObject(name, parent, active) { Tag = tag, Layer = Layer };
        to[this] = copy;
        if (Transform.GetType() != typeof(Transform)) copy.Add(Transform.GetType());
        copy.Transform.CopyPlace(Transform);
        to[Transform] = copy.Transform;
        for (int i = 1; i < components.Count; i++) to[components[i]] = copy.Add(components[i].GetType());
        foreach (var child in Transform.Children) child.Object.CopyShape(copy.Transform, child.Object.active, to);
        if (WaitsForStart) Host.Current.Hide(copy);
        return copy;
    }

    static void CopyFields(Component from, Component into, Dictionary<object, object> to)
    {
        if (from is Transform) return;
        var members = Members.Of(from.GetType());
        foreach (var member in members.All)
        {
            try { member.Set(into, Translate(member.Get(from), to)); }
            catch (Exception error) { Host.Report(into, member.Name, error.InnerException ?? error); }
        }
        if (!members.HasSignals) return;
        foreach (string name in members.SignalNames)
            if (members.Signal(from, name) is ISignal { Stored.Count: > 0 } signal)
                foreach (var listener in signal.Stored)
                    Template.AddStored(members.Signal(into, name), listener.For((Component)to.GetValueOrDefault(listener.Target, listener.Target)));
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
        return value;
    }
}
