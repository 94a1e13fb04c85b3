using System.Reflection;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.ContentBuilder;

/// <summary>Prints all errors in a content folder.</summary>
static class CheckCommand
{
    /// <summary>Checks the content; templates may use the classes of the given programs.</summary>
    /// <returns>1 if there are errors.</returns>
    public static int Run(string content, params string[] programs)
    {
        foreach (string program in programs)
        {
            if (!File.Exists(program)) throw new ContentException(program, "there is no such program");
            Assembly.LoadFrom(Path.GetFullPath(program));
        }
        if (!Directory.Exists(content)) throw new ContentException(content, "there is no such folder");
        _ = new Host(HostOptions.Headless);        // registers the readers of all modules
        Library.Mount(Path.Combine(content, "Resources"));      // materials look for their shaders there
        var faults = ContentCheck.Run(content);
        foreach (string fault in faults) Console.Error.WriteLine(fault);
        Console.WriteLine(faults.Count == 0 ? "The content is sound." : $"{faults.Count} faults");
        return faults.Count == 0 ? 0 : 1;
    }
}
