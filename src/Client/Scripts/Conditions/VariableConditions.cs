/*
 * Conditions on the values in ActionVariables, built on one base that owns the checking and the
 * logging. A change of the named variable comes in through OnVariableChanged and restarts the
 * state if liveUpdate is on; GetIfResult rejects a blank name, calls Test of the subclass and logs
 * the outcome. ComparedVariable and If_Variable_String read the present value anew for each test
 * and leave the comparison to If.Compare. The Bool, Int and Float classes only fix the type, its
 * name in the log and the defaults.
 */
namespace Everglow.Scripts;

/// <summary>A condition on a variable. If it is live, its state runs again each time that the variable is set.</summary>
public abstract class VariableCondition : ActionScriptIf
{
    public string variableName = "Test";
    public bool liveUpdate, debugMessages;

    protected override void OnEnabled() => Hear(ActionVariables.OnVariableChanged, changed =>
    {
        // Names are compared exactly, including case.
        if (!liveUpdate || changed.Name != variableName) return;
        if (debugMessages) Log.Warning($"{AboutChange(changed.Value)}. Restarting the ActionState.");
        RestartState();
    });

    /// <summary>
    /// Sealed, so that no subclass can skip the name check.
    /// </summary>
    public sealed override bool GetIfResult()
    {
        // The && keeps Test from running with a blank name, and the answer is then false.
        bool hasName = !string.IsNullOrWhiteSpace(variableName), holds = hasName && Test();
        if (debugMessages && !hasName) Log.Warning(AboutNoName);
        else if (debugMessages) Log.Info(AboutResult(holds));
        return holds;
    }

    /// <summary>
    /// Is called only with a name that is not blank, but the variable may be missing; the subclass
    /// must cover that.
    /// </summary>
    protected abstract bool Test();

    // What the log says.
    protected virtual string AboutNoName => $"{GetType().Name} has no variable name.";
    protected abstract string AboutChange(object? value);
    protected abstract string AboutResult(bool holds);
}

/// <summary>Holds if there is such a variable.</summary>
[ForArchives]
public sealed class If_HasVariable : VariableCondition
{
    public override string CustomInspectorName() => $"If Has Variable '{variableName}'";
    protected override bool Test() => ActionVariables.Has(variableName);
    protected override string AboutNoName => "If_HasVariable has no variable name configured.";
    protected override string AboutChange(object? value) => $"Variable '{variableName}' changed";
    protected override string AboutResult(bool holds) => $"Has Variable IF Result: {holds}\nVariable Name: {variableName}";
}

/// <summary>Compares a variable with a value. One of another kind counts as false or 0.</summary>
public abstract class ComparedVariable<T>(string kind) : VariableCondition where T : struct
{
    public If.CompareType compareType;
    public T value;

    T Present => ActionVariables.Get(variableName, default(T));
    public override string CustomInspectorName() => $"If Variable: {variableName} {compareType} {value}";
    /// <summary>
    /// Has must come first: a missing int would read as 0, and "LessThan 5" would hold. As it is, a
    /// missing variable fails every comparison, NotEqualTo included.
    /// </summary>
    protected override bool Test() => ActionVariables.Has(variableName) && If.Compare(Present, value, compareType);
    /// <summary>
    /// The parameter hides the field of the same name, so the log shows the new value and not the
    /// required one.
    /// </summary>
    protected override string AboutChange(object? value) => $"{kind} variable '{variableName}' changed to '{value}'";
    protected override string AboutResult(bool holds) =>
        !ActionVariables.Has(variableName) ? $"{kind} variable '{variableName}' does not exist."
            : $"Variable {kind} IF Result: {holds}\nVariable: {variableName}\nCurrent Value: {Present}\n"
            + $"Comparison: {compareType}\nRequired Value: {value}";
}

[ForArchives]
public sealed class If_Variable_Bool : ComparedVariable<bool>
{
    public If_Variable_Bool() : base("Bool") => (variableName, value) = ("BoolTest", true);
}

[ForArchives]
public sealed class If_Variable_Int : ComparedVariable<int>
{
    public If_Variable_Int() : base("Integer") => variableName = "NumberTest";
}

[ForArchives]
public sealed class If_Variable_Float : ComparedVariable<float>
{
    public If_Variable_Float() : base("Float") => variableName = "FloatTest";
}

/// <summary>Compares a variable with a text. One that is no text counts as an empty one.</summary>
[ForArchives]
public sealed class If_Variable_String : VariableCondition
{
    public If.StringCompareType compareType;
    public string value = "";

    string Present => ActionVariables.Get(variableName, "");
    public override string CustomInspectorName() => $"If Variable: {variableName} {compareType} \"{value}\"";
    /// <summary>
    /// A null value is taken as empty text, because string methods such as Contains throw on null.
    /// </summary>
    protected override bool Test() => ActionVariables.Has(variableName) && If.Compare(Present, value ?? "", compareType);
    protected override string AboutChange(object? value) => $"String variable '{variableName}' changed to \"{value}\"";
    protected override string AboutResult(bool holds) =>
        !ActionVariables.Has(variableName) ? $"String variable '{variableName}' does not exist."
            : $"String Variable IF Result: {holds}\nVariable: {variableName}\nCurrent Value: \"{Present}\"\n"
            + $"Comparison: {compareType}\nRequired Value: \"{value}\"";
}
