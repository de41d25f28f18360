// A rectangle on the screen, as replies give it.
using System;

namespace Dorvane
{
    static class Box
    {
        // Null for a rectangle without height, and for the infinite one that stands for "nowhere".
        public static Reply Of(double x, double y, double width, double height)
        {
            double sum = x + y + width + height;
            if (double.IsNaN(sum) || double.IsInfinity(sum) || height <= 0) return null;
            return new Reply { { "x", Math.Round(x) }, { "y", Math.Round(y) }, { "w", Math.Round(width) }, { "h", Math.Round(height) } };
        }

        public static Reply Of(NativeRect rect)
        {
            return Of(rect.Left, rect.Top, rect.Right - rect.Left, rect.Bottom - rect.Top);
        }

        public static Reply PointOf(NativePoint point)
        {
            return new Reply { { "x", point.X }, { "y", point.Y } };
        }
    }
}
