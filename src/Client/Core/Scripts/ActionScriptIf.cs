namespace Everglow.Core;

/// <summary>A condition: the steps up to the next <see cref="ELSE"/> or <see cref="ENDIF"/> run only if it holds.</summary>
public abstract class ActionScriptIf : ActionScript
{
    /// <summary>Whether it holds now.</summary>
    public virtual bool GetIfResult() => true;
}

/// <summary>The steps from here to the <see cref="ENDIF"/> run if the condition does not hold.</summary>
[ForArchives]
public class ELSE : ActionScript
{
    public override string CustomInspectorName() => "ELSE";
}

/// <summary>Ends the part of the last condition.</summary>
[ForArchives]
public class ENDIF : ActionScript
{
    public override string CustomInspectorName() => "END IF";
}

/// <summary>A note beside the steps, for those who build maps.</summary>
[ForArchives]
public sealed class ActionDescription : Component
{
    public string description = "";
}
