// One reading of a window's controls, in the order in which the window holds them, within a size and a time.
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.Threading;

namespace Dorvane
{
    sealed class ControlTree
    {
        const int MostControls = 400;
        const int DeepestLevel = 60;
        // A browser builds its tree only once somebody has asked, so the first reading finds little but its frame.
        const int FewControls = 12;
        const int BrowserWakeMs = 500;
        // For the answer that is still on its way when the time is up.
        const int ReplyWaitMs = 800;

        // Worth listing even without a name.
        static readonly string[] WorkableRoles = { "Button", "CheckBox", "ComboBox", "Document", "Edit", "RadioButton", "Slider", "Spinner", "SplitButton" };
        // Their parts would only crowd the list.
        static readonly string[] SkippedRoles = { "ScrollBar", "Separator", "Thumb" };

        public readonly List<Control> Controls = new List<Control>();
        public bool Truncated;

        readonly Func<bool> isLate;
        readonly bool isMinimised;

        ControlTree(Window window, Func<bool> isLate)
        {
            this.isLate = isLate;
            isMinimised = Native.IsIconic(window.Handle);
            // A classic menu is a window of its own, in front of the one that it belongs to.
            foreach (Window menu in OpenMenus(window)) Walk(Work.Attempt(() => Control.Of(menu)), 1);
            Walk(Control.Of(window), 0);
        }

        static List<Window> OpenMenus(Window window)
        {
            return Window.TopLevel().FindAll(each => each.ClassName == "#32768" && each.IsVisible && each.ThreadId == window.ThreadId);
        }

        public static ControlTree Read(Window window, int budgetMs)
        {
            if (Native.IsHungAppWindow(window.Handle)) throw new Refusal("the program is not responding");
            ControlTree tree = null;
            if (Work.Finishes(budgetMs + ReplyWaitMs, () => { tree = ReadWithin(window, budgetMs); })) return tree;
            throw new Refusal("the program is too busy to say what is in its window");
        }

        static ControlTree ReadWithin(Window window, int budgetMs)
        {
            Stopwatch clock = Stopwatch.StartNew();
            Func<bool> isLate = () => clock.ElapsedMilliseconds > budgetMs;
            var tree = new ControlTree(window, isLate);
            bool mayWake = window.ClassName.StartsWith("Chrome_WidgetWin", StringComparison.Ordinal) && !tree.Truncated;
            bool hasPage = tree.Controls.Count > FewControls && tree.Controls.Exists(control => control.Role == "Document");
            if (!mayWake || hasPage) return tree;
            Thread.Sleep(BrowserWakeMs);
            var second = new ControlTree(window, isLate);
            return second.Controls.Count >= tree.Controls.Count ? second : tree;
        }

        void Walk(Control parent, int level)
        {
            // A part of the tree can vanish while it is being read. A window that cannot be read at all is no empty window.
            List<Control> children = level == 0 ? parent.Children() : Work.Attempt(() => parent.Children()) ?? new List<Control>();
            foreach (Control control in children)
            {
                if (Controls.Count >= MostControls || isLate())
                {
                    Truncated = true;
                    return;
                }
                if (Array.IndexOf(SkippedRoles, control.Role) >= 0) continue;
                bool isHidden = control.IsOffscreen && !isMinimised;
                if (!isHidden && IsWorthListing(control)) Controls.Add(control);
                // A container without a size of its own counts as off screen even when its content shows.
                if (level < DeepestLevel && (!isHidden || control.Bounds == null)) Walk(control, level + 1);
            }
        }

        static bool IsWorthListing(Control control)
        {
            return control.Name.Trim() != "" || !string.IsNullOrEmpty(control.Value) || Array.IndexOf(WorkableRoles, control.Role) >= 0;
        }
    }
}
