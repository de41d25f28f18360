// The commands that list, start, find, focus and close programs.
using System;
using System.Collections.Generic;
using System.ComponentModel;
using System.Diagnostics;
using System.IO;
using System.Text.RegularExpressions;
using Microsoft.Win32;

namespace Dorvane
{
    static class AppCommands
    {
        const int FileNotFound = 2, PathNotFound = 3;
        const string UserChoices = @"SOFTWARE\Microsoft\Windows\Shell\Associations\UrlAssociations\";

        // Two characters at least, so that a drive letter does not count.
        static readonly Regex Address = new Regex(@"^([a-zA-Z][a-zA-Z0-9+.-]+):");

        public static Reply ListNames(Argument argument)
        {
            return new Reply { { "apps", AppIndex.Fresh().ConvertAll(app => app.Name) } };
        }

        public static Reply ListAll(Argument argument)
        {
            return new Reply { { "apps", AppIndex.Fresh().ConvertAll(app => app.Describe()) } };
        }

        static bool IsRegistered(string scheme)
        {
            if (!Address.IsMatch(scheme + ":")) return false;
            using (RegistryKey handler = Registry.ClassesRoot.OpenSubKey(scheme))
            using (RegistryKey choice = Registry.CurrentUser.OpenSubKey(UserChoices + scheme + @"\UserChoice"))
            {
                return choice != null || (handler != null && handler.GetValue("URL Protocol") != null);
            }
        }

        public static Reply Launch(Argument argument)
        {
            string target = argument.Text(0).Trim().Trim('"');
            string arguments = argument.Text(1);
            if (target == "") throw new Refusal("empty target");
            if (target.StartsWith("www.", StringComparison.OrdinalIgnoreCase)) target = "https://" + target;

            Match address = Address.Match(target);
            if (address.Success) return OpenAddress(address.Groups[1].Value.ToLowerInvariant(), target, arguments);

            string path = Environment.ExpandEnvironmentVariables(target);
            if (path.IndexOfAny(new[] { '\\', '/' }) >= 0 && (File.Exists(path) || Directory.Exists(path)))
            {
                return Start(Path.GetFullPath(path), arguments, "path");
            }
            return StartApp(AppIndex.Named(AppIndex.Known, target), arguments)
                ?? StartIfFound(path, arguments, "shell")
                ?? StartApp(AppIndex.Named(AppIndex.Fresh(), target) ?? AppIndex.Closest(AppIndex.Known, target), arguments)
                ?? Reply.Failed("no app, file or folder called \"" + target + "\" was found");
        }

        // For a scheme that nothing handles, Windows would offer the Store and report success.
        static Reply OpenAddress(string scheme, string address, string arguments)
        {
            if (scheme == "shell" || IsRegistered(scheme)) return Start(address, arguments, "url");
            return Reply.Failed("nothing on this computer opens \"" + scheme + ":\" addresses");
        }

        static Reply StartApp(App app, string arguments)
        {
            Reply started = app == null ? null : StartIfFound(app.Target, arguments, app.Source);
            return started == null ? null : started.With("target", app.Name);
        }

        static Reply StartIfFound(string target, string arguments, string via)
        {
            try
            {
                return Start(target, arguments, via);
            }
            catch (Win32Exception error)
            {
                if (error.NativeErrorCode == FileNotFound || error.NativeErrorCode == PathNotFound) return null;
                throw;
            }
        }

        // Through the shell, which also keeps the new program from inheriting the helper's pipes.
        static Reply Start(string target, string arguments, string via)
        {
            var start = new ProcessStartInfo(target, arguments) { UseShellExecute = true, ErrorDialog = false };
            bool isProgram = target.EndsWith(".exe", StringComparison.OrdinalIgnoreCase) && Path.IsPathRooted(target);
            start.WorkingDirectory = isProgram
                ? Path.GetDirectoryName(target)
                : Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
            Window.LetNextOneComeForward();
            // There is no process to dispose of when a running program takes the request over.
            using (Process.Start(start)) return Reply.Done().With("via", via).With("target", target);
        }

        public static Reply Find(Argument argument)
        {
            List<Window> windows = AppWindows.Of(argument.Text(0));
            return (windows.Count > 0 ? windows[0].Describe() : new Reply()).With("found", windows.Count > 0);
        }

        public static Reply Focus(Argument argument)
        {
            string name = argument.Text(0);
            List<Window> windows = AppWindows.Of(name);
            if (windows.Count == 0) windows = AppWindows.Showing(name);
            if (windows.Count == 0) return new Reply { { "ok", false }, { "running", AppWindows.HasProcess(name) } };
            Window window = windows[0];
            // A window with a dialog open hands the front over to that dialog.
            bool inFront = window.Activate() || Window.Foreground().ProcessId == window.ProcessId;
            return window.Describe().With("ok", inFront).With("running", true);
        }

        public static Reply Activate(Argument argument)
        {
            return new Reply { { "ok", new Window(argument.Handle(0)).Activate() } };
        }

        // Asks, as the close button does, so that the program can offer to save.
        public static Reply Close(Argument argument)
        {
            List<Window> windows = AppWindows.Of(argument.Text(0));
            // A loose name can fit several programs. Only the frontmost one is meant.
            string program = windows.Count > 0 ? windows[0].ExePath : "";
            bool asked = false;
            foreach (Window window in windows.FindAll(each => each.ExePath == program)) asked |= window.Post(Window.CloseMessage);
            return new Reply { { "supported", true }, { "ok", asked } };
        }
    }
}
