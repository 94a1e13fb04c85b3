namespace Everglow.Scripts;

/// <summary>A condition on a variable. If it is live, its state runs again each time that the variable is set.</summary>
public abstract class VariableCondition : ActionScriptIf
{
    public string variableName = "Test";
    public bool liveUpdate, debugMessages;

    /// <summary>What the log calls such variables.</summary>
    protected abstract string Kind { get; }

    protected override void OnEnabled() => Hear(ActionVariables.OnVariableChanged, changed =>
    {
        if (!liveUpdate || changed.Name != variableName) return;
        if (debugMessages) Log.Warning($"{Kind} '{variableName}' changed to '{changed.Value}'. Restarting the ActionState.");
        RestartState();
    });

    public sealed override bool GetIfResult()
    {
        if (string.IsNullOrWhiteSpace(variableName))
        {
            if (debugMessages) Log.Warning($"{GetType().Name} has no variable name.");
            return false;
        }
        bool isThere = ActionVariables.Has(variableName), holds = isThere && Test();
        if (debugMessages) Log.Info(isThere ? $"{Kind} IF Result: {holds}\n{Describe()}" : $"{Kind} '{variableName}' does not exist.");
        return holds;
    }

    protected abstract bool Test();
    protected virtual string Describe() => "Variable Name: " + variableName;
}

/// <summary>Holds if there is such a variable.</summary>
public sealed class If_HasVariable : VariableCondition
{
    protected override string Kind => "Variable";
    public override string CustomInspectorName() => $"If Has Variable '{variableName}'";
    protected override bool Test() => true;
}

/// <summary>Compares a variable with a value. One of another kind counts as false or 0.</summary>
public abstract class ComparedVariable<T> : VariableCondition where T : struct
{
    public If.CompareType compareType;
    public T value;

    public override string CustomInspectorName() => $"If Variable: {variableName} {compareType} {value}";
    protected override bool Test() => If.Compare(ActionVariables.Get(variableName, default(T)), value, compareType);
    protected override string Describe() =>
        $"Variable: {variableName}\nCurrent Value: {ActionVariables.Get(variableName, default(T))}\n"
            + $"Comparison: {compareType}\nRequired Value: {value}";
}

public sealed class If_Variable_Bool : ComparedVariable<bool>
{
    public If_Variable_Bool() => (variableName, value) = ("BoolTest", true);
    protected override string Kind => "Bool variable";
}

public sealed class If_Variable_Int : ComparedVariable<int>
{
    public If_Variable_Int() => variableName = "NumberTest";
    protected override string Kind => "Integer variable";
}

public sealed class If_Variable_Float : ComparedVariable<float>
{
    public If_Variable_Float() => variableName = "FloatTest";
    protected override string Kind => "Float variable";
}

/// <summary>Compares a variable with a text. One that is no text counts as an empty one.</summary>
public sealed class If_Variable_String : VariableCondition
{
    public If.StringCompareType compareType;
    public string value = "";

    string Present => ActionVariables.Get(variableName, "");
    protected override string Kind => "String variable";
    public override string CustomInspectorName() => $"If Variable: {variableName} {compareType} \"{value}\"";
    protected override bool Test() => If.Compare(Present, value ?? "", compareType);
    protected override string Describe() =>
        $"Variable: {variableName}\nCurrent Value: \"{Present}\"\nComparison: {compareType}\nRequired Value: \"{value}\"";
}
