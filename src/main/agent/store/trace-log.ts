// Nothing calls it yet: a run's trace as a plain-text debug log.
import fs from 'node:fs';
import path from 'node:path';
import { runningOs } from '../../core/machine/os.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { hasTrace, serialise, traceOf, type TraceEntry } from './trace.ts';

const MAX_LOG_CHARS = 120_000;
const MAX_SAVED_TRACES = 200;
const DETAIL_INDENT = ' '.repeat(13);

function detailLines([key, value]: [string, unknown]): string[] {
  if (value === undefined || value === null) return [];
  const text = typeof value === 'string' ? value : serialise(value);
  if (!text.includes('\n')) return [`${DETAIL_INDENT}${key}: ${text}`];
  return [`${DETAIL_INDENT}${key}:`, ...text.split(/\r?\n/).map((line) => `${DETAIL_INDENT}  ${line}`)];
}

function entryLines({ sinceStartMs, kind, message, detail = {} }: TraceEntry): string[] {
  const time = String(Math.round(sinceStartMs)).padStart(7);
  return [`${time}ms  ${kind.padEnd(6)}  ${message}`, ...Object.entries(detail).flatMap(detailLines)];
}

export function formatTrace(runId: string): string {
  const trace = traceOf(runId);
  if (!trace) return 'No debug log for this run (it may have aged out).';
  const text = [
    'Dorvane agent debug log',
    `run:      ${trace.id}`,
    `task:     ${trace.task}`,
    `started:  ${new Date(trace.startedAt).toISOString()}`,
    `platform: ${runningOs()} ${process.arch}`,
    `entries:  ${trace.entries.length}`,
    '',
    '-'.repeat(72),
    ...trace.entries.flatMap(entryLines),
  ].join('\n');
  if (text.length <= MAX_LOG_CHARS) return text;
  return `${text.slice(0, MAX_LOG_CHARS)}\n…(log truncated at ${MAX_LOG_CHARS} characters)`;
}

/**
 * The written file, or null.
 * @public Nothing calls it yet
 */
export function saveTrace(runId: string, folder: string): string | null {
  if (isIncognito() || !hasTrace(runId)) return null;
  try {
    fs.mkdirSync(folder, { recursive: true });
    const file = path.join(folder, `${new Date().toISOString().replace(/[:.]/g, '-')}-${runId}.log`);
    fs.writeFileSync(file, formatTrace(runId));
    const logs = fs.readdirSync(folder).filter((name) => name.endsWith('.log'));
    for (const name of logs.sort().slice(0, -MAX_SAVED_TRACES)) fs.rmSync(path.join(folder, name));
    return file;
  } catch {
    return null;
  }
}
