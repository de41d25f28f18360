// What Windows can do to a file, and Node cannot.
using System.IO;

namespace Dorvane
{
    public static class Files
    {
        // The file takes the content of the other one, which is gone then, and keeps who may read it.
        internal static Reply Replace(Argument argument)
        {
            File.Replace(argument.Text(1), argument.Text(0), null, true);
            return Reply.Done();
        }
    }
}
