// Runs the helper's server under Mono in place of PowerShell. Its arguments are the rows of the script's table.
using System;
using System.Runtime.InteropServices;

namespace Dorvane
{
    static class MonoHost
    {
        static void Main(string[] rows)
        {
            var server = new Server();
            for (int index = 0; index < rows.Length; index += 3) server.Add(rows[index], rows[index + 1], rows[index + 2]);
            server.Add("probe", "Free", "MonoHost.Probe");
            Dpi.UsePhysicalPixels();
            server.Run();
        }

        // Shows a test what the parts that need no Windows make of a text.
        static Reply Probe(Argument argument)
        {
            return new Reply
            {
                { "text", argument.Text(0) },
                { "program", Names.Fold(Names.ProgramInTitle(argument.Text(0))) },
                { "package", Names.OfPackage(argument.Text(2)) },
                { "keys", Array.ConvertAll(KeyNames.Parse(argument.Word(1)), key => (int)key) },
                { "boxes", new[] { Box.Of(-1.4, 2.6, 3, 4), Box.Of(double.PositiveInfinity, 0, double.NegativeInfinity, 1) } },
                { "half", 0.5 },
                { "sizes", new[] { Marshal.SizeOf(typeof(Input)), (int)Marshal.OffsetOf(typeof(Input), "Detail"), Marshal.SizeOf(typeof(GuiThreadInfo)) } },
            };
        }
    }
}
