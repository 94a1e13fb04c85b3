/*
 * Returns no findings and an empty summary without reading the folder.
 */
namespace Everglow.PracticeServer;

static class DataCheck
{
    public static List<string> Run(string contentFolder, out string summary) { summary = ""; return []; }
}
