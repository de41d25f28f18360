// One element of a program's interface, through UI Automation. Its properties are fetched in one call when it is
// found, because every call is a round trip to that program.
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Windows;
using System.Windows.Automation;
using System.Windows.Automation.Text;

namespace Dorvane
{
    sealed class Control
    {
        const int LongestText = 400;
        const int LongestSelection = 200000;

        static readonly AutomationProperty[] Fetched =
        {
            AutomationElement.NameProperty,
            AutomationElement.ControlTypeProperty,
            AutomationElement.ClassNameProperty,
            AutomationElement.AutomationIdProperty,
            AutomationElement.BoundingRectangleProperty,
            AutomationElement.IsEnabledProperty,
            AutomationElement.IsOffscreenProperty,
            AutomationElement.IsPasswordProperty,
            AutomationElement.HasKeyboardFocusProperty,
            AutomationElement.OrientationProperty,
            ValuePattern.ValueProperty,
            ValuePattern.IsReadOnlyProperty,
            RangeValuePattern.ValueProperty,
            TogglePattern.ToggleStateProperty,
            SelectionItemPattern.IsSelectedProperty,
        };

        readonly AutomationElement element;

        Control(AutomationElement fetched)
        {
            element = fetched;
        }

        static CacheRequest Request(TreeScope scope, Condition view)
        {
            var request = new CacheRequest { TreeScope = scope, TreeFilter = view };
            foreach (AutomationProperty property in Fetched) request.Add(property);
            return request;
        }

        static Control Fetch(AutomationElement found)
        {
            return found == null ? null : new Control(found.GetUpdatedCache(Request(TreeScope.Element, Automation.RawViewCondition)));
        }

        public static Control Focused()
        {
            return Fetch(AutomationElement.FocusedElement);
        }

        public static Control At(NativePoint point)
        {
            return Fetch(AutomationElement.FromPoint(new Point(point.X, point.Y)));
        }

        public static Control Of(Window window)
        {
            if (!window.Exists) throw new Refusal("there is no such window");
            return Fetch(AutomationElement.FromHandle(window.Handle));
        }

        // The same control as it is now.
        public Control Refreshed()
        {
            try
            {
                return Fetch(element);
            }
            catch (ElementNotAvailableException)
            {
                throw new Refusal("\"" + Name + "\" is no longer there; read the window again");
            }
        }

        // Null above a top-level window.
        public Control Parent()
        {
            AutomationElement parent = TreeWalker.ControlViewWalker.GetParent(element);
            return parent == null || Automation.Compare(parent, AutomationElement.RootElement) ? null : Fetch(parent);
        }

        public List<Control> Children()
        {
            CacheRequest request = Request(TreeScope.Element | TreeScope.Children, Automation.ControlViewCondition);
            AutomationElementCollection found = element.GetUpdatedCache(request).CachedChildren;
            var children = new List<Control>();
            for (int index = 0; found != null && index < found.Count; index++) children.Add(new Control(found[index]));
            return children;
        }

        // Null, or a marker of no useful type, when the control does not have the property.
        object Read(AutomationProperty property)
        {
            return Work.Attempt(() => element.GetCachedPropertyValue(property, true));
        }

        static string Clip(string text)
        {
            if (text == null || text.Length <= LongestText) return text;
            return text.Substring(0, char.IsLowSurrogate(text[LongestText]) ? LongestText - 1 : LongestText);
        }

        public string Name { get { return Clip(Read(AutomationElement.NameProperty) as string) ?? ""; } }
        public string ClassName { get { return Read(AutomationElement.ClassNameProperty) as string ?? ""; } }
        public string Id { get { return Read(AutomationElement.AutomationIdProperty) as string ?? ""; } }
        public bool IsDisabled { get { return Equals(Read(AutomationElement.IsEnabledProperty), false); } }
        public bool IsOffscreen { get { return Equals(Read(AutomationElement.IsOffscreenProperty), true); } }
        public bool IsPassword { get { return Equals(Read(AutomationElement.IsPasswordProperty), true); } }
        public bool HasFocus { get { return Equals(Read(AutomationElement.HasKeyboardFocusProperty), true); } }
        public bool? IsReadOnly { get { return Read(ValuePattern.IsReadOnlyProperty) as bool?; } }
        public double? RangeValue { get { return Read(RangeValuePattern.ValueProperty) as double?; } }

        // A password is never read.
        public string Value { get { return IsPassword ? null : Clip(Read(ValuePattern.ValueProperty) as string); } }

        // Null when it does not say what it holds, as a password box.
        public bool? Holds(string text)
        {
            double number;
            if (RangeValue.HasValue) return double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && number == RangeValue;
            var value = IsPassword ? null : Read(ValuePattern.ValueProperty) as string;
            return value == null ? (bool?)null : WithPlainBreaks(value) == WithPlainBreaks(text);
        }

        static string WithPlainBreaks(string text)
        {
            return text.Replace("\r\n", "\n").Replace('\r', '\n');
        }

        // "Button", "Edit", "ListItem" and so on.
        public string Role
        {
            get
            {
                var type = Read(AutomationElement.ControlTypeProperty) as ControlType;
                return type == null ? "Custom" : type.ProgrammaticName.Replace("ControlType.", "");
            }
        }

        public string Orientation
        {
            get
            {
                object orientation = Read(AutomationElement.OrientationProperty);
                if (Equals(orientation, OrientationType.Vertical)) return "vertical";
                return Equals(orientation, OrientationType.Horizontal) ? "horizontal" : null;
            }
        }

        public bool? IsChecked
        {
            get
            {
                object state = Read(TogglePattern.ToggleStateProperty);
                if (state is ToggleState) return (ToggleState)state == ToggleState.On;
                return Role == "RadioButton" || Role == "TabItem" ? Read(SelectionItemPattern.IsSelectedProperty) as bool? : null;
            }
        }

        public Reply Bounds
        {
            get
            {
                object bounds = Read(AutomationElement.BoundingRectangleProperty);
                return bounds is Rect ? BoxOf((Rect)bounds) : null;
            }
        }

        static Reply BoxOf(Rect rect)
        {
            return Box.Of(rect.X, rect.Y, rect.Width, rect.Height);
        }

        // Null when the control does not offer it.
        public T Pattern<T>(AutomationPattern wanted) where T : class
        {
            object pattern;
            return element.TryGetCurrentPattern(wanted, out pattern) ? pattern as T : null;
        }

        // Null when the control has no text to select in.
        TextPatternRange[] Selection()
        {
            var text = Pattern<TextPattern>(TextPattern.Pattern);
            return text == null || IsPassword ? null : text.GetSelection();
        }

        public string SelectedText()
        {
            TextPatternRange[] ranges = Selection();
            return ranges == null ? null : string.Join("\n", Array.ConvertAll(ranges, range => range.GetText(LongestSelection)));
        }

        // The paragraph that the caret is in, or all that a plain field holds; null when it does not say.
        public string TextAtCaret()
        {
            TextPatternRange[] ranges = Selection();
            string value = IsPassword ? null : Read(ValuePattern.ValueProperty) as string;
            if (ranges == null || ranges.Length == 0) return value;
            TextPatternRange paragraph = ranges[0].Clone();
            paragraph.ExpandToEnclosingUnit(TextUnit.Paragraph);
            string text = paragraph.GetText(LongestSelection);
            // A classic text box gives no paragraph for a caret behind its last letter. An empty line elsewhere has its break.
            return text == "" && value != null ? LastLine(value) : text;
        }

        static string LastLine(string text)
        {
            return text.Substring(text.LastIndexOfAny(new[] { '\r', '\n' }) + 1);
        }

        // The last line of the selection; with nothing selected, the character at the caret.
        public Reply SelectionBounds()
        {
            TextPatternRange[] ranges = Selection();
            if (ranges == null || ranges.Length == 0) return null;
            Rect[] lines = ranges[0].GetBoundingRectangles();
            if (lines.Length == 0)
            {
                TextPatternRange character = ranges[0].Clone();
                character.ExpandToEnclosingUnit(TextUnit.Character);
                lines = character.GetBoundingRectangles();
            }
            return lines.Length == 0 ? null : BoxOf(lines[lines.Length - 1]);
        }

        // Whether the text at the caret can be changed; null when the control does not say.
        public bool? SelectionIsWritable()
        {
            TextPatternRange[] ranges = Selection();
            if (ranges == null || ranges.Length == 0) return null;
            return !(ranges[0].GetAttributeValue(TextPattern.IsReadOnlyAttribute) as bool?);
        }
    }
}
