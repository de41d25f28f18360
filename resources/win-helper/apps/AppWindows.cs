// Finds the windows of a running program by a name that the user might give it.
using System;
using System.Collections.Generic;
using System.Diagnostics;

namespace Dorvane
{
    static class AppWindows
    {
        // Front to back. The surest rule that finds anything decides, so a browser tab about a program is not it.
        public static List<Window> Of(string name)
        {
            App indexed = AppIndex.Named(AppIndex.Known, name);
            var rules = new Predicate<Window>[]
            {
                window => Names.Same(window.ProcessName, name),
                window => Names.Same(Description(window), name),
                window => Names.Same(Names.ProgramInTitle(window.Title), name),
                window => indexed != null && Names.Same(Names.ProgramInTitle(window.Title), indexed.Name),
                window => indexed != null && Names.Same(window.ProcessName, indexed.Process) && Names.Holds(window.Title, name),
                window => Names.Holds(window.ProcessName, name) || Names.Holds(Description(window), name),
                window => window.Title != Names.ProgramInTitle(window.Title) && Names.Holds(Names.ProgramInTitle(window.Title), name),
            };
            List<Window> windows = Window.TopLevel().FindAll(window => window.IsAppWindow);
            foreach (Predicate<Window> rule in rules)
            {
                List<Window> found = windows.FindAll(rule);
                if (found.Count > 0) return found;
            }
            return new List<Window>();
        }

        // Of two windows of one program, a person names the one they mean by its document: "report" for "report.docx - Word".
        // A program that is installed is never meant by a browser's tab about it.
        public static List<Window> Showing(string document)
        {
            if (AppIndex.Named(AppIndex.Known, document) != null) return new List<Window>();
            return Window.TopLevel().FindAll(window => window.IsAppWindow && Names.IsDocumentInTitle(window.Title, document));
        }

        // Also true for a program that only sits in the tray.
        public static bool HasProcess(string name)
        {
            Process[] processes = Process.GetProcesses();
            bool found = Array.Exists(processes, process => Names.Same(Work.Attempt(() => process.ProcessName), name));
            foreach (Process process in processes) process.Dispose();
            return found;
        }

        // The name that the program's file gives itself: "Microsoft Word" for winword.exe.
        static string Description(Window window)
        {
            return Work.Attempt(() => FileVersionInfo.GetVersionInfo(window.ExePath).FileDescription);
        }
    }
}
