// A small Excel for tests: it reads what is written into cells as if it were typed, and refuses an unfinished formula.
using System;
using System.Collections;
using System.Collections.Generic;
using System.Text.RegularExpressions;

namespace Office
{
    public class Excel
    {
        public bool Visible, DisplayAlerts = true, ScreenUpdating = true, HasQuit;
        public int AutomationSecurity;
        public Workbooks Workbooks = new Workbooks();
        /** What the person opens in this Excel, once a script has opened its own workbook there. */
        public static string OpenedMeanwhile;
        public void Calculate() { }
        public void Quit() { HasQuit = true; }
    }

    public class Workbooks : List<Workbook>
    {
        public Workbook Open(string path, params object[] options)
        {
            Workbook workbook = new Workbook(path);
            Add(workbook);
            if (Excel.OpenedMeanwhile != null) Add(new Workbook(Excel.OpenedMeanwhile));
            workbook.Closed = delegate { Remove(workbook); };
            return workbook;
        }
    }

    public class Workbook
    {
        public string FullName;
        public bool Saved = true, ReadOnly;
        public Action Closed = delegate { };
        public Sheet ActiveSheet;
        public Sheet[] Worksheets;
        public Workbook(string path)
        {
            FullName = path;
            ActiveSheet = new Sheet(this);
            Worksheets = new[] { ActiveSheet };
        }
        public void Save() { Saved = true; }
        public void Close(bool save) { Closed(); }
    }

    public class Cell
    {
        public object Value;
        public string Formula = "", Format = "General";
        public int Fill = -4142;
    }

    public class Sheet
    {
        public string Name = "Sheet1";
        public readonly Workbook Workbook;
        readonly Dictionary<string, Cell> cells = new Dictionary<string, Cell>();
        public Sheet(Workbook workbook) { Workbook = workbook; }
        public void Calculate() { }
        public Range Cells { get { return new Range(this, 1, 1, 1000, 26); } }
        public Range UsedRange
        {
            get
            {
                int bottom = 1, right = 1;
                foreach (KeyValuePair<string, Cell> each in cells)
                {
                    string[] place = each.Key.Split(',');
                    if (each.Value.Value == null) continue;
                    bottom = Math.Max(bottom, int.Parse(place[0]));
                    right = Math.Max(right, int.Parse(place[1]));
                }
                return new Range(this, 1, 1, bottom, right);
            }
        }
        public Cell At(int row, int column)
        {
            string place = row + "," + column;
            if (!cells.ContainsKey(place)) cells[place] = new Cell();
            return cells[place];
        }
        public Range Range(string address)
        {
            MatchCollection corners = Regex.Matches(address, "([A-Z])([0-9]+)");
            Match first = corners[0], last = corners[corners.Count - 1];
            return new Range(this, Row(first), Column(first), Row(last), Column(last));
        }
        public Range Range(Range first, Range last) { return new Range(this, first.Top, first.Left, last.Bottom, last.Right); }
        /** Ranges that begin above the new rows and end behind them grow, and no others. */
        public void PutIn(int first, int count)
        {
            Dictionary<string, Cell> before = new Dictionary<string, Cell>(cells);
            cells.Clear();
            foreach (KeyValuePair<string, Cell> each in before)
            {
                string[] place = each.Key.Split(',');
                int row = int.Parse(place[0]);
                cells[(row < first ? row : row + count) + "," + place[1]] = each.Value;
                each.Value.Formula = Regex.Replace(each.Value.Formula, "(?<=[A-Z])[0-9]+", delegate(Match number)
                {
                    int taken = int.Parse(number.Value);
                    return (taken < first ? taken : taken + count).ToString();
                });
            }
        }
        static int Row(Match cell) { return int.Parse(cell.Groups[2].Value); }
        static int Column(Match cell) { return cell.Groups[1].Value[0] - 'A' + 1; }
    }

    public class Font
    {
        public bool Strikethrough;
        public int ColorIndex, Color;
    }

    public class Interior
    {
        readonly Sheet sheet;
        readonly Range range;
        public Interior(Sheet sheet, Range range) { this.sheet = sheet; this.range = range; }
        public int ColorIndex
        {
            get { return sheet.At(range.Top, range.Left).Fill; }
            set { for (int row = range.Top; row <= range.Bottom; row++) sheet.At(row, range.Left).Fill = value; }
        }
        public int Color { get { return ColorIndex; } set { ColorIndex = value; } }
    }

    public class Range
    {
        readonly Sheet sheet;
        public readonly int Top, Left, Bottom, Right;
        public Range(Sheet sheet, int top, int left, int bottom, int right)
        {
            this.sheet = sheet;
            Top = top;
            Left = left;
            Bottom = bottom;
            Right = right;
        }
        public Range Cells { get { return this; } }
        public Range Rows { get { return new Range(sheet, Top, 1, Bottom, 1); } }
        public Range Columns { get { return new Range(sheet, 1, Left, 1, Right); } }
        public int Row { get { return Top; } }
        public int Column { get { return Left; } }
        public int Count { get { return (Bottom - Top + 1) * (Right - Left + 1); } }
        public Font Font { get { return new Font(); } }
        public Interior Interior { get { return new Interior(sheet, this); } }
        public bool MergeCells { get { return false; } }
        /** Of its first row, with its look. */
        public void Copy(Range to)
        {
            for (int row = to.Top; row <= to.Bottom; row++)
                for (int column = to.Left; column <= to.Right; column++)
                {
                    Cell from = sheet.At(Top, Left + column - to.Left), copy = sheet.At(row, column);
                    copy.Value = from.Value;
                    copy.Formula = from.Formula;
                    copy.Format = from.Format;
                    copy.Fill = from.Fill;
                }
        }
        public Range EntireRow { get { return this; } }
        public void Insert(params object[] _) { sheet.PutIn(Top, Bottom - Top + 1); }
        public Range Item(int row, int column)
        {
            return new Range(sheet, Top + row - 1, Left + column - 1, Top + row - 1, Left + column - 1);
        }
        public string Address(bool row, bool column)
        {
            string first = (char)('A' + Left - 1) + "" + Top, last = (char)('A' + Right - 1) + "" + Bottom;
            return first == last ? first : first + ":" + last;
        }

        public object Value2
        {
            get { return Read(delegate(Cell cell) { return cell.Value; }); }
            set { Each(value, Type); }
        }
        public object Value(int kind)
        {
            return Read(delegate(Cell cell)
            {
                bool isDate = cell.Value is double && Regex.IsMatch(cell.Format, "[dmy]");
                return isDate ? DateTime.FromOADate((double)cell.Value) : cell.Value;
            });
        }
        public object Formula2
        {
            get { return Read(delegate(Cell cell) { return cell.Formula; }); }
            set { Each(value, Type); }
        }
        public object NumberFormat
        {
            get
            {
                string format = sheet.At(Top, Left).Format;
                bool isMixed = false;
                Each(null, delegate(Cell cell, object _) { isMixed |= cell.Format != format; });
                return isMixed ? DBNull.Value : (object)format;
            }
            set { Each(null, delegate(Cell cell, object _) { cell.Format = (string)value; }); }
        }

        void Type(Cell cell, object value)
        {
            string text = value as string;
            double number;
            sheet.Workbook.Saved = false;
            cell.Formula = "";
            if (text == null || cell.Format == "@") cell.Value = text == null && value is int ? (double)(int)value : value;
            else if (text.StartsWith("'")) cell.Value = text.Substring(1);
            else if (text.StartsWith("="))
            {
                if (text.EndsWith("(")) throw new Exception("Exception from HRESULT: 0x800A03EC");
                cell.Formula = text;
                cell.Value = 0.0;
            }
            else if (Regex.IsMatch(text, "^[0-9]+-[0-9]+$"))
            {
                cell.Value = 46000.0;
                cell.Format = "d-mmm";
            }
            else if (double.TryParse(text, out number)) cell.Value = number;
            else cell.Value = text;
        }

        void Each(object values, Action<Cell, object> work)
        {
            Array block = values as Array;
            for (int row = Top; row <= Bottom; row++)
                for (int column = Left; column <= Right; column++)
                    work(sheet.At(row, column), block == null ? values : block.GetValue(row - Top, column - Left));
        }

        /** A block that counts from 1, or the bare value of a single cell. */
        object Read(Func<Cell, object> read)
        {
            int height = Bottom - Top + 1, width = Right - Left + 1;
            if (height * width == 1) return read(sheet.At(Top, Left));
            Array block = Array.CreateInstance(typeof(object), new[] { height, width }, new[] { 1, 1 });
            for (int row = 1; row <= height; row++)
                for (int column = 1; column <= width; column++)
                    block.SetValue(read(sheet.At(Top + row - 1, Left + column - 1)), row, column);
            return block;
        }
    }
}
