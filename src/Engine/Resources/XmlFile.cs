using System.Xml;
using System.Xml.Linq;

namespace Everglow.Engine.Resources;

/// <summary>Opens XML from untrusted sources.</summary>
static class XmlFile
{
    const int MostLevels = 200;                    // recursive methods read the trees, and must not overflow the stack

    /// <summary>The root element, with line numbers.</summary>
    public static XElement Load(ContentFile file)
    {
        using var stream = file.Open();
        using var reader = new Reader(stream);
        return XDocument.Load(reader, LoadOptions.SetLineInfo).Root!;
    }

    /// <summary>The name of the root element; empty for a broken file.</summary>
    public static string RootOf(ContentFile file)
    {
        try
        {
            using var stream = file.Open();
            using var reader = new Reader(stream);
            reader.MoveToContent();
            return reader.LocalName;
        }
        catch (XmlException) { return ""; }
    }

    sealed class Reader : XmlTextReader
    {
        public Reader(Stream stream) : base(stream)
        {
            (DtdProcessing, XmlResolver) = (DtdProcessing.Prohibit, null);
            (WhitespaceHandling, Normalization) = (WhitespaceHandling.Significant, true);
        }

        public override bool Read()
        {
            if (!base.Read()) return false;
            return Depth <= MostLevels ? true
                : throw new XmlException($"its elements are nested more than {MostLevels} deep", null, LineNumber, LinePosition);
        }
    }
}
