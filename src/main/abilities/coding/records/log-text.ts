// Reads a job's log as a terminal would show it. A log can be very long, so only its end is ever read.
import { readRange } from '../../../core/files/read-range.ts';
import { decodeOutput } from '../../../core/files/text-encoding.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';

const CSI = String.raw`\x1B\[[\d;?]*[ -/]*[@-~]`;
const OSC = String.raw`\x1B\][^\x07\x1B]*(?:\x07|\x1B\\)`;
const CONTROL_SEQUENCES = new RegExp(`\\uFEFF|${CSI}|${OSC}`, 'g');

/** Without colours, and each line as it was last drawn. */
export function cleanLines(text: string): string[] {
  return text
    .replace(CONTROL_SEQUENCES, '')
    .replaceAll('\r\n', '\n')
    .split('\n')
    .map((line) => line.slice(line.lastIndexOf('\r') + 1));
}

export function cleanLog(text: string): string {
  return cleanLines(text).join('\n');
}

export function tailLines(text: string, count = 12): string {
  const lines = cleanLines(text);
  const end = lines.findLastIndex((line) => line !== '') + 1;
  return lines.slice(Math.max(0, end - count), end).join('\n');
}

/** A long line, so that enough of the log is read. */
const LINE_BYTES = 2000;

export interface LogEnd {
  text: string;
  /** How many bytes of the log lie before it. */
  before: number;
}

/** The log's last `bytes`, from the start of a line. Null when it cannot be read. */
export async function readLogEnd(path: string, bytes: number): Promise<LogEnd | null> {
  const size = sizeOf(path);
  const start = Math.max(0, size - bytes);
  const read = await readRange(path, start, size - start).catch(() => null);
  if (!read) return null;
  const firstLineEnd = start > 0 ? read.indexOf('\n') + 1 : 0;
  return { text: decodeOutput(read.subarray(firstLineEnd)), before: start + firstLineEnd };
}

/** The last lines of a log that is on disk; empty when it cannot be read. */
export async function logTail(path: string, count: number): Promise<string> {
  const end = path ? await readLogEnd(path, count * LINE_BYTES) : null;
  return end ? tailLines(end.text, count) : '';
}
