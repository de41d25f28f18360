// What tells of a call: the windows of all programs, and which programs use the microphone.
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using Microsoft.Win32;

namespace Dorvane
{
    static class CallCommands
    {
        // Windows notes here who uses the microphone. A program that is doing so has no time at which it stopped.
        const string Uses = @"SOFTWARE\Microsoft\Windows\CurrentVersion\CapabilityAccessManager\ConsentStore\microphone";
        const string OfPrograms = "NonPackaged";

        // Front to back. Minimised ones are listed too, and those on other virtual desktops.
        public static Reply Windows(Argument argument)
        {
            List<Window> windows = Window.TopLevel().FindAll(window => window.IsVisible && window.Title != "");
            return new Reply { { "windows", windows.ConvertAll(window => window.Describe()) } };
        }

        // Without "programs" Windows does not say.
        public static Reply Microphone(Argument argument)
        {
            using (RegistryKey apps = Registry.CurrentUser.OpenSubKey(Uses))
            using (RegistryKey programs = apps == null ? null : apps.OpenSubKey(OfPrograms))
            {
                if (programs == null) return new Reply();
                var users = new List<string>();
                // "MSTeams_8wekyb3d8bbwe"
                foreach (string name in apps.GetSubKeyNames())
                {
                    if (name != OfPrograms && IsInUse(apps, name)) users.Add(name.Split('_')[0]);
                }
                // "C:#Program Files#Zoom#bin#Zoom.exe"
                foreach (string name in programs.GetSubKeyNames())
                {
                    if (IsInUse(programs, name)) users.Add(Path.GetFileNameWithoutExtension(name.Replace('#', '\\')));
                }
                return new Reply { { "programs", users } };
            }
        }

        static bool IsInUse(RegistryKey parent, string name)
        {
            using (RegistryKey use = parent.OpenSubKey(name))
            {
                object began = use == null ? null : use.GetValue("LastUsedTimeStart");
                object ended = use == null ? null : use.GetValue("LastUsedTimeStop");
                return began is long && ended is long && (long)ended == 0 && IsSinceStart((long)began);
            }
        }

        // A computer that lost its power could not note the end.
        static bool IsSinceStart(long fileTime)
        {
            double seconds = (double)Stopwatch.GetTimestamp() / Stopwatch.Frequency;
            return fileTime > 0 && DateTime.FromFileTimeUtc(fileTime) > DateTime.UtcNow.AddSeconds(-seconds);
        }
    }
}
