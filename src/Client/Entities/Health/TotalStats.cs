/*
 * Adds the server's further totals to the six primary stats. ResponseStatUpdate receives one and
 * passes it to the player's ApplyStats. Nothing here calculates or limits a value, so a stat above
 * its level's cap stays as it came, and the inherited Primary shows it beside that cap.
 */
namespace Everglow.Entities;

/// <summary>All stats as the server has calculated them.</summary>
public sealed class TotalStats : Stats
{
    public int ap { get; set; }
    public int sp { get; set; }
    public float tpa { get; set; }
    public float tpm { get; set; }
    public float tdo { get; set; }
    public float tcr { get; set; }
    public float scm { get; set; }
    public float thi { get; set; }
    public float tha { get; set; }
    public float tcs { get; set; }
    public float tms { get; set; }
    public float tre { get; set; }
    public float trm { get; set; }
    public float cpo { get; set; }
    public float cpi { get; set; }
    public float cao { get; set; }
    public float cai { get; set; }
    public float cmo { get; set; }
    public float cmi { get; set; }
    public float cdo { get; set; }
    public float cdi { get; set; }
    public float cho { get; set; }
    public float chi { get; set; }
    public float cmc { get; set; }
}
