// Which programs belong together. Windows forgets who started a program once that one has ended, so Dorvane marks what it
// starts with a variable (treeMark in kill-tree.ts), which every descendant inherits.
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.Runtime.InteropServices;
using System.Text;

namespace Dorvane
{
    static class Trees
    {
        const string Mark = "\0DORVANE_TREE=";

        const int QueryAndRead = 0x0410;
        // Where a 64-bit process keeps its parameters, and where in those its variables lie.
        const int Parameters = 0x20, Variables = 0x80, VariablesSize = 0x3F0;
        const int MostVariableBytes = 1 << 20;

        [StructLayout(LayoutKind.Sequential)]
        struct BasicInformation
        {
            public IntPtr ExitStatus, Block, AffinityMask, BasePriority, Id, ParentId;
        }

        [DllImport("kernel32.dll")]
        static extern IntPtr OpenProcess(int access, bool inherits, int id);

        [DllImport("kernel32.dll")]
        static extern bool CloseHandle(IntPtr handle);

        [DllImport("kernel32.dll")]
        static extern bool ReadProcessMemory(IntPtr process, IntPtr address, byte[] buffer, IntPtr size, out IntPtr read);

        [DllImport("ntdll.dll")]
        static extern int NtQueryInformationProcess(
            IntPtr process, int kind, ref BasicInformation information, int size, out int written);

        // The ids of the others that carry the mark of that process.
        public static Reply Relatives(Argument argument)
        {
            int id = argument.Number(0);
            var relatives = new List<int>();
            string mark = MarkOf(id);
            foreach (Process process in mark == null ? new Process[0] : Process.GetProcesses())
            {
                using (process)
                {
                    if (process.Id != id && MarkOf(process.Id) == mark) relatives.Add(process.Id);
                }
            }
            return new Reply { { "pids", relatives } };
        }

        // Null for a process without one, and for one that may not be read.
        static string MarkOf(int id)
        {
            IntPtr process = IntPtr.Size == 8 ? OpenProcess(QueryAndRead, false, id) : IntPtr.Zero;
            if (process == IntPtr.Zero) return null;
            try
            {
                return MarkIn("\0" + VariablesOf(process));
            }
            finally
            {
                CloseHandle(process);
            }
        }

        static string MarkIn(string variables)
        {
            int start = variables.IndexOf(Mark, StringComparison.Ordinal);
            if (start < 0) return null;
            start += Mark.Length;
            int end = variables.IndexOf('\0', start);
            return end < 0 ? null : variables.Substring(start, end - start);
        }

        static string VariablesOf(IntPtr process)
        {
            var information = new BasicInformation();
            int written;
            int size = Marshal.SizeOf(typeof(BasicInformation));
            if (NtQueryInformationProcess(process, 0, ref information, size, out written) != 0) return "";
            long parameters = NumberAt(process, information.Block.ToInt64() + Parameters);
            if (parameters == 0) return "";
            long length = Math.Min(NumberAt(process, parameters + VariablesSize), MostVariableBytes);
            return Encoding.Unicode.GetString(Read(process, NumberAt(process, parameters + Variables), (int)length));
        }

        static long NumberAt(IntPtr process, long address)
        {
            byte[] bytes = Read(process, address, sizeof(long));
            return bytes.Length == sizeof(long) ? BitConverter.ToInt64(bytes, 0) : 0;
        }

        static byte[] Read(IntPtr process, long address, int size)
        {
            var bytes = new byte[Math.Max(0, size)];
            IntPtr read;
            return ReadProcessMemory(process, new IntPtr(address), bytes, new IntPtr(bytes.Length), out read) ? bytes : new byte[0];
        }
    }
}
