namespace Everglow.Core;

/// <summary>A component with named values, which other components read.</summary>
public abstract class PropertiesContainer : Component
{
    public sealed class PropertyData(string name)
    {
        public string name = name;
        public object? value;
    }

    readonly List<PropertyData> propertiesData = [];

    public PropertyData SetProperty(string pName, object? pValue)
    {
        if (GetPropertyData(pName) is not { } property) propertiesData.Add(property = new(pName));
        property.value = pValue;
        return property;
    }

    public PropertyData? GetPropertyData(string pName)
    {
        foreach (var property in propertiesData)
            if (property.name == pName) return property;
        return null;
    }

    public bool GetBoolProperty(string pName) => GetPropertyData(pName)?.value is true;
    public float GetFloatProperty(string pName) => GetPropertyData(pName)?.value is float number ? number : 0;
    public Transform? GetTransformProperty(string pName) => GetPropertyData(pName)?.value as Transform;
}
