// Who is signed in, and which drives the computer has besides the one that Windows lies on.
using System;
using System.Collections.Generic;
using System.IO;
using System.Runtime.InteropServices;

namespace Dorvane
{
    static class Owner
    {
        const int WithFullName = 10;

        [StructLayout(LayoutKind.Sequential, CharSet = CharSet.Unicode)]
        struct UserInformation
        {
            public string Name, Comment, OwnComment, FullName;
        }

        [DllImport("netapi32.dll", CharSet = CharSet.Unicode)]
        static extern int NetUserGetInfo(string server, string name, int level, out IntPtr buffer);

        [DllImport("netapi32.dll")]
        static extern int NetApiBufferFree(IntPtr buffer);

        public static Reply Describe(Argument argument)
        {
            return new Reply { { "user", FullName() }, { "drives", Drives() } };
        }

        // Empty where the account has none, and for that of a company, which is kept on another computer.
        static string FullName()
        {
            IntPtr buffer;
            if (NetUserGetInfo(null, Environment.UserName, WithFullName, out buffer) != 0) return "";
            try
            {
                return ((UserInformation)Marshal.PtrToStructure(buffer, typeof(UserInformation))).FullName ?? "";
            }
            finally
            {
                NetApiBufferFree(buffer);
            }
        }

        // Those of the network are left out: one that is away takes long to say so.
        static List<Reply> Drives()
        {
            string own = Path.GetPathRoot(Environment.SystemDirectory);
            var drives = new List<Reply>();
            foreach (DriveInfo drive in DriveInfo.GetDrives())
            {
                bool isRemovable = drive.DriveType == DriveType.Removable;
                if (drive.Name == own || !(isRemovable || drive.DriveType == DriveType.Fixed)) continue;
                try
                {
                    if (!drive.IsReady) continue;
                    drives.Add(new Reply { { "path", drive.Name }, { "label", drive.VolumeLabel }, { "removable", isRemovable } });
                }
                catch (IOException)
                {
                    // It was taken out just now.
                }
                catch (UnauthorizedAccessException)
                {
                    // It is not the user's to read.
                }
            }
            return drives;
        }
    }
}
