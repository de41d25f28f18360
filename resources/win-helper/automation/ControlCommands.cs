// The commands that list a window's controls and work them.
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.Globalization;
using System.Windows.Automation;

namespace Dorvane
{
    static class ControlCommands
    {
        const int TreeBudgetMs = 4500;
        const int SearchBudgetMs = 3500;
        // A press that opens a modal dialog does not return until the dialog closes.
        const int PressWaitMs = 2500;
        const int ValueSettleMs = 500;

        public static Reply Tree(Argument argument)
        {
            Stopwatch clock = Stopwatch.StartNew();
            Window window = Window.OrForeground(argument.Handle(0)).InUse;
            ControlTree tree = ControlTree.Read(window, TreeBudgetMs);
            int first = NumberedControls.Add(window, tree.Controls);
            var elements = new List<Reply>();
            foreach (Control control in tree.Controls) elements.Add(Describe(control).With("ref", first + elements.Count));
            return window.Describe().With("elements", elements).With("truncated", tree.Truncated).With("ms", clock.ElapsedMilliseconds);
        }

        static Reply Describe(Control control)
        {
            double? number = control.RangeValue;
            return new Reply
            {
                { "role", control.Role },
                { "name", control.Name },
                { "value", control.Value ?? (number.HasValue ? number.Value.ToString(CultureInfo.InvariantCulture) : null) },
                { "rect", control.Bounds },
                { "disabled", control.IsDisabled },
                { "checked", control.IsChecked },
                { "focused", control.HasFocus },
            };
        }

        // A label often has the same name as its control, so one that holds a value comes first.
        static Control Named(string name, Window window)
        {
            List<Control> controls = ControlTree.Read(window, SearchBudgetMs).Controls;
            List<Control> ranges = controls.FindAll(control => control.RangeValue.HasValue || control.Role == "Slider");
            List<Control> fields = controls.FindAll(control => control.IsReadOnly.HasValue);
            foreach (List<Control> candidates in new[] { ranges, fields, controls })
            {
                Control found = candidates.Find(control => Names.Same(control.Name, name))
                    ?? candidates.Find(control => Names.Holds(control.Name, name));
                if (found != null) return found;
            }
            throw new Refusal("no control named \"" + name + "\" is in that window");
        }

        public static Reply Act(Argument argument)
        {
            string action = argument.Word(1);
            if (action != "invoke" && action != "value") throw new Refusal("unknown action \"" + action + "\"");
            Control control = NumberedControls.Find(argument.Number(0));
            return action == "invoke" ? Outcome(control, () => Press(control)) : WriteAndRead(control, argument.Text(2));
        }

        // `act` answers how it was done, or null when the control offers no way.
        static Reply Outcome(Control control, Func<string> act)
        {
            Reply reply;
            try
            {
                if (control.IsDisabled) throw new Refusal("\"" + control.Name + "\" is disabled");
                string did = act();
                reply = did == null ? Reply.Failed("the control offers no way to do that").With("did", "nopattern") : Reply.Done().With("did", did);
            }
            catch (Exception error)
            {
                reply = Reply.Failed(error);
            }
            return reply.With("name", control.Name).With("rect", control.Bounds);
        }

        static string Press(Control control)
        {
            var invoke = control.Pattern<InvokePattern>(InvokePattern.Pattern);
            if (invoke != null) return Do("invoke", invoke.Invoke);
            var toggle = control.Pattern<TogglePattern>(TogglePattern.Pattern);
            if (toggle != null) return Do("toggle", toggle.Toggle);
            var item = control.Pattern<SelectionItemPattern>(SelectionItemPattern.Pattern);
            if (item != null) return Do("select", item.Select);
            var fold = control.Pattern<ExpandCollapsePattern>(ExpandCollapsePattern.Pattern);
            if (fold == null || fold.Current.ExpandCollapseState == ExpandCollapseState.LeafNode) return null;
            return fold.Current.ExpandCollapseState == ExpandCollapseState.Expanded ? Do("collapse", fold.Collapse) : Do("expand", fold.Expand);
        }

        static string Do(string did, Action press)
        {
            Work.Finishes(PressWaitMs, press);
            return did;
        }

        static string Write(Control control, string text)
        {
            double number;
            var range = control.Pattern<RangeValuePattern>(RangeValuePattern.Pattern);
            bool isNumber = double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number);
            if (range != null && isNumber && !range.Current.IsReadOnly)
            {
                range.SetValue(number);
                return "range";
            }
            var value = control.Pattern<ValuePattern>(ValuePattern.Pattern);
            if (value == null || value.Current.IsReadOnly) return null;
            value.SetValue(text);
            return "value";
        }

        // A program can take a value and not keep it, so the control is read again.
        static Reply WriteAndRead(Control control, string text)
        {
            Reply reply = Outcome(control, () => Write(control, text));
            Control now = control;
            Work.Until(ValueSettleMs, () => (now = Work.Attempt(() => control.Refreshed()) ?? now).Holds(text) == true);
            return reply.With("before", ValueOf(control)).With("after", ValueOf(now)).With("kept", now.Holds(text));
        }

        static object ValueOf(Control control)
        {
            return (object)control.RangeValue ?? control.Value;
        }

        public static Reply Value(Argument argument)
        {
            int reference = argument.Number(1);
            Control control = reference > 0 ? NumberedControls.Find(reference) : Named(argument.Text(2), Window.OrForeground(argument.Handle(3)).InUse);
            Reply reply = argument.Word(0) == "set"
                ? WriteAndRead(control, argument.Text(4))
                : Reply.Done().With("name", control.Name).With("rect", control.Bounds).With("before", ValueOf(control)).With("after", ValueOf(control));
            var range = Work.Attempt(() => control.Pattern<RangeValuePattern>(RangeValuePattern.Pattern));
            if (range != null) reply.With("min", range.Current.Minimum).With("max", range.Current.Maximum).With("step", range.Current.SmallChange);
            if (reference > 0) reply.With("hwnd", NumberedControls.WindowOf(reference).Handle.ToInt64());
            return reply.With("readable", range != null).With("orientation", control.Orientation);
        }
    }
}
