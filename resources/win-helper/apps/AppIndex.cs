// The programs that can be started by name: the Start menu's shortcuts, Store apps, and the registry's App Paths.
using System;
using System.Collections.Generic;
using System.IO;
using System.Reflection;
using Microsoft.Win32;

namespace Dorvane
{
    sealed class App
    {
        public string Name, Target, Process, Source;

        // What a Store app's package calls it, in any language of Windows. Null for other programs.
        public string Package;

        public Reply Describe()
        {
            return new Reply { { "name", Name }, { "target", Target }, { "protocol", null }, { "process", Process }, { "source", Source }, { "package", Package } };
        }
    }

    static class AppIndex
    {
        const string AppPathsKey = @"SOFTWARE\Microsoft\Windows\CurrentVersion\App Paths";
        const string AppsFolder = "shell:AppsFolder";
        const int DeepestMenuFolder = 6;

        static readonly TimeSpan FreshFor = TimeSpan.FromMinutes(1);
        static readonly object Building = new object();
        static volatile List<App> known = new List<App>();
        static DateTime builtAt = DateTime.MinValue;

        // What the last build found, at no cost. Empty before the first.
        public static List<App> Known { get { return known; } }

        // Takes seconds when the index is stale. Needs a single-threaded apartment.
        public static List<App> Fresh()
        {
            lock (Building)
            {
                if (DateTime.UtcNow - builtAt < FreshFor) return known;
                known = Build();
                builtAt = DateTime.UtcNow;
                return known;
            }
        }

        public static App Named(List<App> apps, string name)
        {
            return apps.Find(app => Names.Same(app.Name, name)) ?? apps.Find(app => Names.Same(app.Package, name));
        }

        // The shortest name that holds the words, so that "chrome" is not "Chrome Remote Desktop".
        public static App Closest(List<App> apps, string name)
        {
            App closest = null;
            foreach (App app in apps)
            {
                if (!Names.Holds(app.Name, name) || Names.Holds(app.Name, "uninstall")) continue;
                if (closest == null || app.Name.Length < closest.Name.Length) closest = app;
            }
            return closest;
        }

        // Of two entries with one name, the earlier source's is kept. A source that fails is left out.
        static List<App> Build()
        {
            var sources = new Func<List<App>>[]
            {
                () => Shortcuts(Environment.SpecialFolder.StartMenu),
                () => Shortcuts(Environment.SpecialFolder.CommonStartMenu),
                ShellApps,
                () => AppPaths(Registry.CurrentUser),
                () => AppPaths(Registry.LocalMachine),
            };
            var apps = new List<App>();
            var seen = new Dictionary<string, bool> { { "", true } };
            foreach (Func<List<App>> source in sources)
            {
                foreach (App app in Work.Attempt(source) ?? new List<App>())
                {
                    string key = Names.Fold(app.Name);
                    if (!seen.ContainsKey(key)) apps.Add(app);
                    seen[key] = true;
                }
            }
            return apps;
        }

        static List<App> Shortcuts(Environment.SpecialFolder menu)
        {
            object scripting = Work.Attempt(() => NewComObject("WScript.Shell"));
            var files = new List<string>();
            CollectShortcuts(Environment.GetFolderPath(menu), DeepestMenuFolder, files);
            return files.ConvertAll(file => new App
            {
                Name = Path.GetFileNameWithoutExtension(file),
                Target = file,
                Process = Work.Attempt(() => ProcessOf((string)Ask(Ask(scripting, "CreateShortcut", file), "TargetPath"))),
                Source = "start-menu",
            });
        }

        // Folder by folder, because a localised Windows keeps links in the Start menu that nobody may list.
        static void CollectShortcuts(string folder, int depth, List<string> files)
        {
            foreach (string pattern in new[] { "*.lnk", "*.url" })
            {
                files.AddRange(Work.Attempt(() => Directory.GetFiles(folder, pattern)) ?? new string[0]);
            }
            if (depth == 0) return;
            foreach (string inner in Work.Attempt(() => Directory.GetDirectories(folder)) ?? new string[0])
            {
                CollectShortcuts(inner, depth - 1, files);
            }
        }

        // The shell's own list holds the Store apps, and the classic ones under their names in the user's language.
        static List<App> ShellApps()
        {
            object items = Ask(Ask(NewComObject("Shell.Application"), "NameSpace", AppsFolder), "Items");
            var apps = new List<App>();
            for (int index = 0, count = (int)Ask(items, "Count"); index < count; index++)
            {
                App app = Work.Attempt(() => ShellApp(Ask(items, "Item", index)));
                if (app != null) apps.Add(app);
            }
            return apps;
        }

        static App ShellApp(object item)
        {
            var id = (string)Ask(item, "Path");
            return new App
            {
                Name = (string)Ask(item, "Name"),
                Target = AppsFolder + "\\" + id,
                Process = ProcessOf(id),
                Source = id.Contains("!") ? "store" : "start-menu",
                Package = Names.OfPackage(id),
            };
        }

        static List<App> AppPaths(RegistryKey hive)
        {
            var apps = new List<App>();
            using (RegistryKey all = hive.OpenSubKey(AppPathsKey))
            {
                foreach (string name in all == null ? new string[0] : all.GetSubKeyNames())
                {
                    string path = Work.Attempt(() => ((string)Registry.GetValue(all.Name + "\\" + name, "", "")).Trim('"', ' '));
                    if (!File.Exists(path)) continue;
                    apps.Add(new App { Name = ProcessOf(name) ?? name, Target = path, Process = ProcessOf(path), Source = "app-paths" });
                }
            }
            return apps;
        }

        // Null for anything but a program, and for the stub through which self-updating programs start.
        static string ProcessOf(string path)
        {
            if (!path.EndsWith(".exe", StringComparison.OrdinalIgnoreCase)) return null;
            string file = path.Substring(path.LastIndexOf('\\') + 1);
            return Names.Same(file, "update") ? null : file.Substring(0, file.Length - ".exe".Length);
        }

        static object NewComObject(string name)
        {
            return Activator.CreateInstance(Type.GetTypeFromProgID(name, true));
        }

        // Calls a method, or reads a property, of a COM object.
        static object Ask(object target, string member, params object[] arguments)
        {
            return target.GetType().InvokeMember(member, BindingFlags.InvokeMethod | BindingFlags.GetProperty, null, target, arguments);
        }
    }
}
