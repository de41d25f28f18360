// The shape of the little that the helper uses of Windows' UI Automation, so that a compiler elsewhere can check
// the helper's files that stand on it. Nothing here works.
namespace System.Windows
{
    public struct Point { public Point(double x, double y) { } }
    public struct Rect { public double X, Y, Width, Height; }
}

namespace System.Windows.Automation.Text
{
    public enum TextUnit { Character, Paragraph = 4 }

    public abstract class TextPatternRange
    {
        public abstract TextPatternRange Clone();
        public abstract string GetText(int maxLength);
        public abstract Rect[] GetBoundingRectangles();
        public abstract void ExpandToEnclosingUnit(TextUnit unit);
        public abstract object GetAttributeValue(AutomationTextAttribute attribute);
    }
}

namespace System.Windows.Automation
{
    [Flags] public enum TreeScope { Element = 1, Children = 2 }
    public enum OrientationType { Horizontal, Vertical }
    public enum ToggleState { On }
    public enum ExpandCollapseState { Expanded, LeafNode }

    public class AutomationProperty { }
    public class AutomationPattern { }
    public class AutomationTextAttribute { }
    public class Condition { }
    public class ElementNotAvailableException : Exception { }
    public class ControlType { public string ProgrammaticName; }

    public class CacheRequest
    {
        public TreeScope TreeScope;
        public Condition TreeFilter;
        public void Add(AutomationProperty property) { }
    }

    public static class Automation
    {
        public static Condition RawViewCondition, ControlViewCondition;
        public static bool Compare(AutomationElement first, AutomationElement second) { return false; }
    }

    public abstract class TreeWalker
    {
        public static TreeWalker ControlViewWalker;
        public abstract AutomationElement GetParent(AutomationElement element);
    }

    public abstract class AutomationElementCollection
    {
        public int Count;
        public abstract AutomationElement this[int index] { get; }
    }

    public abstract class AutomationElement
    {
        public static AutomationProperty NameProperty, ControlTypeProperty, ClassNameProperty, AutomationIdProperty,
            BoundingRectangleProperty, IsEnabledProperty, IsOffscreenProperty, IsPasswordProperty,
            HasKeyboardFocusProperty, OrientationProperty;
        public static AutomationElement FocusedElement, RootElement;
        public AutomationElementCollection CachedChildren;
        public static AutomationElement FromPoint(Point point) { return null; }
        public static AutomationElement FromHandle(IntPtr handle) { return null; }
        public abstract AutomationElement GetUpdatedCache(CacheRequest request);
        public abstract object GetCachedPropertyValue(AutomationProperty property, bool ignoreDefaultValue);
        public abstract bool TryGetCurrentPattern(AutomationPattern pattern, out object patternObject);
    }

    public abstract class InvokePattern
    {
        public static AutomationPattern Pattern;
        public abstract void Invoke();
    }

    public abstract class TogglePattern
    {
        public static AutomationPattern Pattern;
        public static AutomationProperty ToggleStateProperty;
        public abstract void Toggle();
    }

    public abstract class SelectionItemPattern
    {
        public static AutomationPattern Pattern;
        public static AutomationProperty IsSelectedProperty;
        public abstract void Select();
    }

    public abstract class ExpandCollapsePattern
    {
        public struct Information { public ExpandCollapseState ExpandCollapseState; }
        public static AutomationPattern Pattern;
        public Information Current;
        public abstract void Expand();
        public abstract void Collapse();
    }

    public abstract class ValuePattern
    {
        public struct Information { public bool IsReadOnly; }
        public static AutomationPattern Pattern;
        public static AutomationProperty ValueProperty, IsReadOnlyProperty;
        public Information Current;
        public abstract void SetValue(string value);
    }

    public abstract class RangeValuePattern
    {
        public struct Information { public bool IsReadOnly; public double Minimum, Maximum, SmallChange; }
        public static AutomationPattern Pattern;
        public static AutomationProperty ValueProperty;
        public Information Current;
        public abstract void SetValue(double value);
    }

    public abstract class TextPattern
    {
        public static AutomationPattern Pattern;
        public static AutomationTextAttribute IsReadOnlyAttribute;
        public abstract Text.TextPatternRange[] GetSelection();
    }
}
