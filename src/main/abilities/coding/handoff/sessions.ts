// Looks for a brief in Claude Code's session transcripts, which shows that it arrived.
import fs from 'node:fs';
import { basename, join } from 'node:path';
import { asList, asRecord, asString, asTrimmed, parseJson } from '../../../../shared/basics/records.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';

const TRANSCRIPT = '.jsonl';
/** The most that is read of what one transcript has gained. */
const READ_LIMIT = 8 * 1024 * 1024;
const HEAD_CHARS = 80;
/** File systems round their times. */
const CLOCK_SLACK_MS = 2000;
const WRITING_TOOLS = new Set(['Write', 'Edit', 'MultiEdit', 'NotebookEdit']);

/** The size of each transcript. */
export type SessionSizes = ReadonlyMap<string, number>;

export interface SessionMatch {
  sessionId: string;
  /** How much it has grown. */
  bytes: number;
  /** It did not exist before. */
  fresh: boolean;
  /** The files that the agent wrote, and that have changed on disk since the hand-off. */
  changed: string[];
}

/** Take it before the agent starts. */
export async function snapshotSessions(folder: string): Promise<SessionSizes> {
  const names = await fs.promises.readdir(folder).catch(() => []);
  const sizes = new Map<string, number>();
  for (const name of names) {
    const stats = name.endsWith(TRANSCRIPT) ? statOrNull(join(folder, name)) : null;
    if (stats) sizes.set(name, stats.size);
  }
  return sizes;
}

/** When a transcript was last written to, in milliseconds; 0 without any. */
export async function newestJsonl(folder: string): Promise<number> {
  const names = await fs.promises.readdir(folder).catch(() => []);
  const transcripts = names.filter((name) => name.endsWith(TRANSCRIPT));
  const times = transcripts.map(async (name) => (await fs.promises.stat(join(folder, name))).mtimeMs);
  return Math.max(0, ...(await Promise.all(times.map((time) => time.catch(() => 0)))));
}

function fold(text: string): string {
  return collapseSpaces(text.replaceAll('\uFEFF', '')).toLowerCase();
}

function promptHead(prompt: string): string {
  return fold(prompt).slice(0, HEAD_CHARS);
}

/** What the person's side said in a line of a transcript; empty for any other line. */
function userText(line: string): string {
  const entry = asRecord(parseJson(line));
  if (entry.type !== 'user') return '';
  const { content } = asRecord(entry.message);
  if (typeof content === 'string') return content;
  return asList(content)
    .map(asRecord)
    .map(({ type, text }) => (type === 'text' ? asString(text) : ''))
    .join('\n');
}

function writtenPaths(transcript: string): string[] {
  const paths = transcript
    .split('\n')
    .filter((line) => line.includes('"tool_use"'))
    .flatMap((line) => asList(asRecord(asRecord(parseJson(line)).message).content).map(asRecord))
    .filter(({ type, name }) => type === 'tool_use' && WRITING_TOOLS.has(asString(name)))
    .map(({ input }) => asRecord(input))
    .map(({ file_path: file, notebook_path: notebook }) => asTrimmed(file) || asTrimmed(notebook));
  return [...new Set(paths.filter(Boolean))];
}

function changedAfter(path: string, startedAt: number): boolean {
  const stats = statOrNull(path);
  return stats !== null && stats.mtimeMs >= startedAt - CLOCK_SLACK_MS;
}

/** The transcript that has gained this brief since the snapshot. */
export async function findSession(
  folder: string,
  before: SessionSizes,
  prompt: string,
  startedAt: number,
): Promise<SessionMatch | null> {
  const head = promptHead(prompt);
  if (!head) return null;
  const grown = [...(await snapshotSessions(folder))]
    .map(([name, size]) => ({ name, from: before.get(name) ?? 0, bytes: size - (before.get(name) ?? 0) }))
    .filter(({ bytes }) => bytes > 0)
    .sort((one, other) => other.bytes - one.bytes);
  for (const { name, from, bytes } of grown) {
    const file = join(folder, name);
    const added = await readRange(file, from, Math.min(bytes, READ_LIMIT)).catch(() => null);
    const text = added?.toString('utf8') ?? '';
    // Most lines are the agent's own and long, so only those that can match are parsed.
    const holdsIt = text
      .split('\n')
      .some((line) => line.includes('"user"') && fold(userText(line)).startsWith(head));
    if (!holdsIt) continue;
    const changed = writtenPaths(text).filter((path) => changedAfter(path, startedAt));
    return { sessionId: basename(name, TRANSCRIPT), bytes, fresh: !before.has(name), changed };
  }
  return null;
}
