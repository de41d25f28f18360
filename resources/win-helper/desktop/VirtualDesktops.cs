// Which virtual desktops there are, and which one shows. Windows has no public call for either, but Explorer keeps
// both in the registry.
using System;
using System.Collections.Generic;
using System.Diagnostics;
using Microsoft.Win32;

namespace Dorvane
{
    static class VirtualDesktops
    {
        const string Explorer = @"HKEY_CURRENT_USER\Software\Microsoft\Windows\CurrentVersion\Explorer";
        const int IdBytes = 16;

        public static Reply Layout(Argument argument)
        {
            // Windows 10 keeps the current desktop for each session, and Windows 11 beside the list.
            string session = Explorer + @"\SessionInfo\" + Process.GetCurrentProcess().SessionId;
            List<string> current = Ids(Explorer, "CurrentVirtualDesktop");
            current.AddRange(Ids(session, "CurrentVirtualDesktop"));
            return new Reply()
                .With("ids", Ids(Explorer, "VirtualDesktopIDs"))
                .With("current", current.Count > 0 ? current[0] : "");
        }

        static List<string> Ids(string parentKey, string name)
        {
            byte[] bytes = Registry.GetValue(parentKey + @"\VirtualDesktops", name, null) as byte[] ?? new byte[0];
            var ids = new List<string>();
            for (int at = 0; at + IdBytes <= bytes.Length; at += IdBytes)
            {
                ids.Add(BitConverter.ToString(bytes, at, IdBytes));
            }
            return ids;
        }
    }
}
