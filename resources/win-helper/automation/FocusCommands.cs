// The commands that read what has the focus. Each answers with what Windows itself knows, and adds what the
// program tells within a time that keeps the reply ahead of its caller's time-out.
using System;
using System.Collections.Generic;
using System.Threading;

namespace Dorvane
{
    public static class FocusCommands
    {
        const int ContextWaitMs = 900;
        const int FieldWaitMs = 650;
        const int LongestChain = 6;
        const int SelectionAncestors = 12;

        // Typing into these puts no text anywhere. Cells, panes and custom controls may well take it.
        static readonly string[] RolesWithoutText =
        {
            "Button", "CheckBox", "Hyperlink", "Image", "List", "ListItem", "Menu", "MenuBar", "MenuItem",
            "RadioButton", "ScrollBar", "Slider", "SplitButton", "Tab", "TabItem", "ToolBar", "Tree", "TreeItem",
        };

        // What has been learnt about the focus so far. A slow program leaves the later parts unknown.
        sealed class Reading
        {
            public volatile Control Focused;
            public volatile Reply Caret;
            public volatile object Editable;
        }

        // The first use of UI Automation loads much, which the first dictation should not have to wait for.
        public static void WarmUp()
        {
            Work.Start(() => Work.Attempt(() => Control.Focused()));
        }

        static Reading Read(Window front, int waitMs, Action<Reading> readMore)
        {
            var reading = new Reading { Caret = Caret.OfSystem(front) };
            Thread reader = Work.Start(() =>
            {
                reading.Focused = Work.Attempt(() => Control.Focused());
                reading.Caret = reading.Caret ?? Work.Attempt(() => Caret.OfAccessibility(front));
                if (reading.Focused != null) readMore(reading);
            });
            reader.Join(waitMs);
            return reading;
        }

        static void ReadTextCaret(Reading reading)
        {
            if (reading.Caret != null || Equals(Work.Attempt(() => IsEditable(reading.Focused)), false)) return;
            reading.Caret = Work.Attempt(() => reading.Focused.SelectionBounds());
        }

        static void ReadEditable(Reading reading)
        {
            reading.Editable = Work.Attempt(() => IsEditable(reading.Focused));
        }

        // Null when it cannot be told, which is better than a wrong "no": that holds a dictation back.
        static bool? IsEditable(Control control)
        {
            if (control.IsDisabled || Array.IndexOf(RolesWithoutText, control.Role) >= 0) return false;
            if (control.IsReadOnly == false) return true;
            bool? writable = Work.Attempt(() => control.SelectionIsWritable());
            if (writable == true) return true;
            if (control.Role == "Edit") return control.IsReadOnly != true;
            return control.Role == "Document" && control.IsReadOnly == true ? false : (bool?)null;
        }

        static Reply Anchor(Reading reading)
        {
            Reply caret = reading.Caret;
            if (caret != null) return caret.With("source", "caret");
            Reply bounds = reading.Focused == null ? null : reading.Focused.Bounds;
            return bounds == null ? null : bounds.With("source", "element");
        }

        static NativePoint Cursor()
        {
            NativePoint point;
            return Native.GetCursorPos(out point) ? point : new NativePoint();
        }

        // "Edit", "WindowsForms10.EDIT.app.0.33c0d9d", "RichEdit20W", "Button": most toolkits build on Windows' own controls.
        static bool IsClassic(Window field, string kind)
        {
            return field.ClassName.IndexOf(kind, StringComparison.OrdinalIgnoreCase) >= 0;
        }

        // A classic text box says so in its style, also when its program is too busy to answer.
        static bool HasEditStyle(Window field, int style)
        {
            const int Style = -16;
            return IsClassic(field, "edit") && (Native.GetWindowLong(field.Handle, Style) & style) != 0;
        }

        static bool IsPassword(Control focused, Window front)
        {
            const int PasswordStyle = 0x20;
            return HasEditStyle(Caret.FocusedWindow(front), PasswordStyle) || (focused != null && focused.IsPassword);
        }

        static bool IsReadOnly(Window field)
        {
            const int ReadOnlyStyle = 0x800;
            return HasEditStyle(field, ReadOnlyStyle);
        }

        internal static Reply Context(Argument argument)
        {
            Window front = Window.Foreground();
            Reading reading = Read(front, ContextWaitMs, ReadTextCaret);
            Control focused = reading.Focused;
            var focus = new Reply { { "isPassword", IsPassword(focused, front) } };
            if (focused != null) focus.With("name", focused.Name).With("controlType", focused.Role).With("rect", focused.Bounds);
            return front.Describe()
                .With("exePath", front.ExePath)
                .With("class", front.ClassName)
                .With("window", Box.Of(front.Bounds))
                .With("focus", focus)
                .With("anchor", Anchor(reading))
                .With("cursor", Box.PointOf(Cursor()));
        }

        internal static Reply Field(Argument argument)
        {
            Window front = Window.Foreground();
            Window field = Caret.FocusedWindow(front);
            Reading reading = Read(front, FieldWaitMs, ReadEditable);
            Control focused = reading.Focused;
            bool takesNoText = IsReadOnly(field) || IsClassic(field, "button");
            Reply reply = front.Describe()
                .With("isPassword", IsPassword(focused, front))
                // Windows draws one in a box that can only be read, and the words would vanish there.
                .With("hasCaret", reading.Caret != null && !IsReadOnly(field))
                .With("editable", reading.Editable ?? (takesNoText ? (object)false : null));
            if (focused == null) return reply.With("className", field.ClassName);
            return reply
                .With("controlType", focused.Role)
                .With("fieldName", focused.Name)
                .With("className", focused.ClassName)
                .With("rect", focused.Bounds);
        }

        internal static Reply Foreground(Argument argument)
        {
            Window front = Window.Foreground();
            NativeRect bounds = front.Bounds;
            var edges = new Reply { { "left", bounds.Left }, { "top", bounds.Top }, { "right", bounds.Right }, { "bottom", bounds.Bottom } };
            // The desktop covers the whole screen, and is not a program in full screen.
            bool isDesktop = front.ClassName == "Progman" || front.ClassName == "WorkerW";
            return front.Describe()
                .With("rect", isDesktop ? null : edges)
                .With("maximized", Native.IsZoomed(front.Handle))
                .With("elevated", front.IsElevated);
        }

        internal static Reply UnderPointer(Argument argument)
        {
            string[] given = argument.Word(0).Split(',');
            NativePoint point = given.Length == 2
                ? new NativePoint { X = (int)Argument.Whole(given[0]), Y = (int)Argument.Whole(given[1]) }
                : Cursor();
            var chain = new List<Reply>();
            Control control = Work.Attempt(() => Control.At(point));
            while (control != null && chain.Count < LongestChain)
            {
                chain.Add(new Reply { { "role", control.Role }, { "name", control.Name }, { "value", control.Value }, { "depth", chain.Count } });
                control = Work.Attempt(() => control.Parent());
            }
            Window window = new Window(Native.WindowFromPoint(point)).Root;
            return Reply.Done()
                .With("process", window.ProcessName)
                .With("window", window.Title)
                .With("chain", chain)
                .With("point", Box.PointOf(point));
        }

        internal static Reply TextAtCaret(Argument argument)
        {
            return Reply.Done().With("text", Work.Within(FieldWaitMs, () => Control.Focused().TextAtCaret()));
        }

        // In a web page the selection belongs to the document, some way above whatever has the focus.
        internal static Reply SelectedText(Argument argument)
        {
            Reply reply = Window.Foreground().Describe();
            Control control = Control.Focused();
            for (int level = 0; control != null && !control.IsPassword && level < SelectionAncestors; level++)
            {
                string text = Work.Attempt(() => control.SelectedText());
                if (text != null)
                {
                    return reply.With("ok", true).With("text", text).With("rect", Work.Attempt(() => control.SelectionBounds()));
                }
                control = Work.Attempt(() => control.Parent());
            }
            return reply.With("ok", false);
        }
    }
}
