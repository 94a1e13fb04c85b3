using System.Collections.Concurrent;
using System.Reflection;
using Everglow.Engine.Core;

namespace Everglow.Engine.Scene;

/// <summary>A piece of behaviour or looks on an object of the scene.</summary>
public abstract class Component : Lifetime
{
    bool enabled = true;
    List<Routine>? routines;
    List<(ISignal Signal, Delegate Listener)>? heard;

    public SceneObject Object { get; internal set; } = null!;
    public Transform Transform => Object.Transform;
    protected Clock Clock => Host.Current.Clock;

    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value || IsDead) return;
            enabled = value;
            if (value) SwitchOn();
            else SwitchOff();
        }
    }

    /// <summary>Whether it is enabled and its object active in the scene.</summary>
    public bool IsRunning => enabled && !IsDead && Object is { IsActiveInScene: true };

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnStart() { }
    protected virtual void OnFixedStep() { }
    protected virtual void OnUpdate() { }
    protected virtual void OnLateUpdate() { }
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }

    /// <summary>Runs once a template or a copy has filled the last field, before anything else of the component runs.</summary>
    protected internal virtual void OnFieldsRead() { }

    /// <summary>Listens for as long as this component runs: from now on until it is switched off or destroyed.</summary>
    protected void Hear(Signal signal, Action listener)
    {
        signal.Add(listener);
        (heard ??= []).Add((signal, listener));
    }

    /// <inheritdoc cref="Hear(Signal, Action)"/>
    protected void Hear<T>(Signal<T> signal, Action<T> listener)
    {
        signal.Add(listener);
        (heard ??= []).Add((signal, listener));
    }

    /// <summary>Lets the interface tell it of the player's doings before the other components of its object.</summary>
    protected void HearFirst() => Object.PutFirst(this);

    void StopHearing()
    {
        if (heard == null) return;
        foreach (var (signal, listener) in heard) signal.Remove(listener);
        heard.Clear();
    }

    /// <summary>Runs the steps to their first wait, then goes on in later frames.</summary>
    public Routine Run(IEnumerator<Wait> steps)
    {
        if (IsDead || !Object.IsActiveInScene)
        {
            Log.Error($"{Object?.Path}: {GetType().Name} is not active and can run no routine");
            return new Routine(this, Host.Current, null);
        }
        var routine = new Routine(this, Host.Current, steps);
        (routines ??= []).Add(routine);
        Host.Current.Routines.Add(routine);
        routine.Advance();
        return routine;
    }

    /// <summary>Stops all its routines, with their clean-up.</summary>
    public void StopRoutines()
    {
        for (int i = (routines?.Count ?? 0) - 1; i >= 0; i--)
            if (i < routines!.Count) routines[i].Stop();
    }

    internal void Forget(Routine routine) => routines?.Remove(routine);

    internal void DropRoutines()
    {
        for (int i = (routines?.Count ?? 0) - 1; i >= 0; i--)
            if (i < routines!.Count) routines[i].Drop();
    }

    // What the host keeps about the component.
    internal CallbackSet Callbacks = null!;
    internal int BirthNumber;
    internal bool IsCreated, IsOn, IsStarted, HasLeft;
    internal int OnSince, JoinedAt;
    internal byte ListMarks;

    internal void RunCreated()
    {
        if (IsCreated || IsDead || !Object.IsActiveInScene) return;
        IsCreated = true;
        BirthNumber = Host.Current.NextBirth();
        if (!Callbacks.Created) return;
        try { OnCreated(); }
        catch (Exception error) { Host.Report(this, nameof(OnCreated), error); }
    }

    /// <summary>For the engine's own base classes, so that nobody has to call them from a callback.</summary>
    private protected virtual void Switched() { }

    internal void SwitchOn()
    {
        if (IsOn || !IsCreated || !IsRunning) return;
        IsOn = true;
        Host.Current.Enlist(this);
        Switched();
        if (!Callbacks.Enabled) return;
        try { OnEnabled(); }
        catch (Exception error) { Host.Report(this, nameof(OnEnabled), error); }
    }

    internal void SwitchOff()
    {
        if (!IsOn) return;
        IsOn = false;
        Switched();
        StopHearing();
        if (!Callbacks.Disabled) return;
        try { OnDisabled(); }
        catch (Exception error) { Host.Report(this, nameof(OnDisabled), error); }
    }

    internal void RunDestroyed()
    {
        if (!IsCreated || HasLeft) return;
        HasLeft = true;
        if (!Callbacks.Destroyed) return;
        try { OnDestroyed(); }
        catch (Exception error) { Host.Report(this, nameof(OnDestroyed), error); }
    }

    internal void RunStart()
    {
        IsStarted = true;
        if (!Callbacks.Start) return;
        try { OnStart(); }
        catch (Exception error) { Host.Report(this, nameof(OnStart), error); }
    }

    internal void RunFixedStep()
    {
        try { OnFixedStep(); }
        catch (Exception error) { Host.Report(this, nameof(OnFixedStep), error); }
    }

    internal void RunUpdate()
    {
        try { OnUpdate(); }
        catch (Exception error) { Host.Report(this, nameof(OnUpdate), error); }
    }

    internal void RunLateUpdate()
    {
        try { OnLateUpdate(); }
        catch (Exception error) { Host.Report(this, nameof(OnLateUpdate), error); }
    }

    internal override void End()
    {
        if (this is Transform)
        {
            Log.Error($"{Object.Path}: a transform ends only with its object");
            return;
        }
        SwitchOff();
        DropRoutines();
        RunDestroyed();
        IsDead = true;
        Object.Remove(this);
    }

    /// <summary>Lets the components of a program do nothing by themselves, so that its templates can be looked at.</summary>
    /// <param name="program">Whose components they are.</param>
    /// <param name="except">Tells the classes that need nothing of the program and go on.</param>
    internal static void Silence(Assembly program, Predicate<Type> except) => (CallbackSet.Silent, CallbackSet.IsLively) = (program, except);

    /// <summary>Which callbacks a class has; the others are never called.</summary>
    internal sealed class CallbackSet
    {
        public static Assembly? Silent;
        public static Predicate<Type> IsLively = static _ => false;
        static readonly ConcurrentDictionary<Type, CallbackSet> Known = new();
        public readonly bool Created, Enabled, Start, FixedStep, Update, LateUpdate, Disabled, Destroyed;
        public readonly int Order;

        public static CallbackSet Of(Type type) => Known.GetOrAdd(type, static type => new(type));

        CallbackSet(Type type)
        {
            if (type.Assembly == Silent && !IsLively(type)) return;
            bool Has(string name) => type.GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic, [])?.DeclaringType != typeof(Component);
            Created = Has(nameof(OnCreated));
            Enabled = Has(nameof(OnEnabled));
            Start = Has(nameof(OnStart));
            FixedStep = Has(nameof(OnFixedStep));
            Update = Has(nameof(OnUpdate));
            LateUpdate = Has(nameof(OnLateUpdate));
            Disabled = Has(nameof(OnDisabled));
            Destroyed = Has(nameof(OnDestroyed));
            Order = type.GetCustomAttribute<RunOrderAttribute>()?.Order ?? 0;
        }
    }
}
