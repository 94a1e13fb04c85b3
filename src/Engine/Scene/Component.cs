using System.Collections.Concurrent;
using System.Reflection;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Scene;

/// <summary>A piece of behaviour or appearance of an object in the scene.</summary>
public abstract class Component : Lifetime
{
    bool enabled = true;
    List<Routine>? routines;
    List<(ISignal Signal, Delegate Listener)>? heard;
    List<Action>? ends;

    public SceneObject Object { get; internal set; } = null!;
    public Transform Transform => Object.Transform;
    protected Clock Clock => Host.Current.Clock;

    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value || IsDead || !CallDepth.TryEnter(this)) return;
            enabled = value;
            try
            {
                if (value) SwitchOn();
                else SwitchOff();
            }
            finally { CallDepth.Leave(); }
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

    /// <summary>Called when a template or a clone has set the last field, before all other callbacks.</summary>
    protected internal virtual void OnFieldsRead() { }

    /// <summary>Adds a listener that is removed when this component is disabled or destroyed.</summary>
    protected void Hear(Signal signal, Action listener)
    {
        if (Remember(signal, listener)) signal.AddFor(listener);
    }

    /// <inheritdoc cref="Hear(Signal, Action)"/>
    protected void Hear<T>(Signal<T> signal, Action<T> listener)
    {
        if (Remember(signal, listener)) signal.AddFor(listener);
    }

    bool Remember(ISignal signal, Delegate listener)
    {
        if ((heard ??= []).Contains((signal, listener))) return false;
        heard.Add((signal, listener));
        return true;
    }

    /// <summary>Runs something once, when this component has been disabled or destroyed.</summary>
    public void AtEnd(Action act) => (ends ??= []).Add(act);

    /// <summary>Makes the interface call this component's pointer handlers before those of the other components on its object.</summary>
    protected void HearFirst() => Object.PutFirst(this);

    internal void StopHearing()
    {
        if (heard == null) return;
        foreach (var (signal, listener) in heard) signal.Remove(listener);
        heard.Clear();
    }

    /// <summary>Starts a coroutine: runs to the first wait at once and continues in later frames.</summary>
    public Routine Run(IEnumerator<Wait> steps)
    {
        if (Object.IsOfArchive && !Routine.HasRoom(this)) return new Routine(this, Host.Current, null);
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

    /// <summary>Stops all its routines, including their finally blocks.</summary>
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

    // State that the host keeps for the component.
    internal CallbackSet Callbacks = null!;
    internal int BirthNumber;
    internal bool IsCreated => BirthNumber > 0;
    internal bool IsOn, IsStarted, HasLeft;
    internal int OnSince, JoinedAt;
    internal byte ListMarks;

    internal void RunCreated()
    {
        if (IsCreated || IsDead || !Object.IsActiveInScene) return;
        BirthNumber = Host.Current.NextBirth();
        if (!Callbacks.Created) return;
        try { OnCreated(); }
        catch (Exception error) { Host.Report(this, nameof(OnCreated), error); }
    }

    /// <summary>
    /// OnEnabled and OnDisabled for the engine's own base classes, so that derived classes need not call the base method.
    /// </summary>
    private protected virtual void Switched() { }

    /// <summary>Sets a property that the interface shows.</summary>
    private protected void Show<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Object?.Transform.LookChanged();
    }

    internal void SwitchOn()
    {
        if (IsOn || !IsCreated || !IsRunning) return;
        IsOn = true;
        Transform.LookChanged();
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
        Transform.LookChanged();
        Switched();
        StopHearing();
        if (Callbacks.Disabled)
        {
            try { OnDisabled(); }
            catch (Exception error) { Host.Report(this, nameof(OnDisabled), error); }
        }
        RunEnds();
    }

    void RunEnds()
    {
        if (ends is not { } due) return;
        ends = null;
        foreach (var act in due)
        {
            try { act(); }
            catch (Exception error) { Host.Report(this, nameof(AtEnd), error); }
        }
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
        if (!FrameShare.HasTime(this)) return;
        try { OnFixedStep(); }
        catch (Exception error) { Host.Report(this, nameof(OnFixedStep), error); }
    }

    internal void RunUpdate()
    {
        if (!FrameShare.HasTime(this)) return;
        try { OnUpdate(); }
        catch (Exception error) { Host.Report(this, nameof(OnUpdate), error); }
    }

    internal void RunLateUpdate()
    {
        if (!FrameShare.HasTime(this)) return;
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

    /// <summary>Turns off the callbacks of a program's components, so that its templates can be shown without running the game.</summary>
    /// <param name="program">The program whose components are affected.</param>
    /// <param name="except">Selects classes that work without the game and keep their callbacks.</param>
    internal static void Silence(Assembly program, Predicate<Type> except) =>
        (CallbackSet.Silent, CallbackSet.IsLively) = (program, except);

    /// <summary>Which callbacks a class overrides; the others are never called.</summary>
    internal sealed class CallbackSet
    {
        public static Assembly? Silent;
        public static Predicate<Type> IsLively = static _ => false;
        static readonly ConcurrentDictionary<Type, CallbackSet> Known = new();
        public readonly bool Created, Enabled, Start, FixedStep, Update, LateUpdate, Disabled, Destroyed;
        public readonly int Order;
        /// <summary>Whether it waits for another frame when archives have used up the present one.</summary>
        public readonly bool MayWait;

        public static CallbackSet Of(Type type) => Known.GetOrAdd(type, static type => new(type));

        CallbackSet(Type type)
        {
            MayWait = ForArchivesAttribute.IsOn(type) && !type.IsDefined(typeof(IndispensableAttribute), false);
            if (type.Assembly == Silent && !IsLively(type)) return;
            bool Has(string name) =>
                type.GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic, [])?.DeclaringType != typeof(Component);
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
