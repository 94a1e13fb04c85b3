namespace Everglow.PracticeServer;

/// <summary>The property is there again after the server has ended; everything else of the record begins anew.</summary>
[AttributeUsage(AttributeTargets.Property)]
sealed class KeptAttribute : Attribute;
