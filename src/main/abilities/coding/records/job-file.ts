// JOB.md, a coding job's own record in its folder: facts, the goal, and evidence that is only ever added to. People
// read it, the model is shown it, and the program reads it to judge the job.
import { asStrings } from '../../../../shared/basics/records.ts';

/** The order of the lines. */
const HEADER_KEYS = [
  'id',
  'run',
  'status',
  'tool',
  'command',
  'folder',
  'terminal',
  'pid',
  'started',
  'ended',
  'exit',
  'log',
] as const;
type HeaderKey = (typeof HEADER_KEYS)[number];
/** Null is written as "none". A line without a value is left out. */
export type JobHeader = Partial<Record<HeaderKey, string | number | null>>;

export interface ParsedJobFile extends Partial<Record<Exclude<HeaderKey, 'pid' | 'exit'>, string>> {
  pid?: number;
  exit?: number | null;
  goal: string;
  /** The titles of the entries, with their time and source. */
  evidence: string[];
}

const GOAL = '## Goal';
const EVIDENCE = '## Evidence';
const MAX_BODY = 6000;
const FENCE = '```';
/** Looks like a fence, and ends none. */
const NO_FENCE = '\u02BC'.repeat(3);

function oneLine(value: string | number | null): string {
  return value === null
    ? 'none'
    : String(value)
        .replace(/[\r\n]+/g, ' ')
        .trim();
}

function renderHeader(header: JobHeader): string {
  const lines = HEADER_KEYS.flatMap((key) => {
    const value = header[key];
    return value === undefined || value === '' ? [] : `- ${key}: ${oneLine(value)}`;
  });
  return [`# Job ${oneLine(header.id ?? '')}: ${oneLine(header.tool ?? '')}`, '', ...lines].join('\n');
}

export function renderJobFile(header: JobHeader, goal: string): string {
  return `${[renderHeader(header), '', GOAL, goal.trim() || '(none given)', '', EVIDENCE].join('\n')}\n`;
}

/** The file under a new header. One without a goal is no job file, and is written anew. */
export function withHeader(text: string, header: JobHeader): string {
  const at = text.indexOf(`\n${GOAL}`);
  return at < 0 ? renderJobFile(header, '') : `${renderHeader(header)}\n${text.slice(at)}`;
}

/** What an entry keeps of a text: its end. */
function cutBody(text: string): string {
  const body = text.trim();
  if (body.length <= MAX_BODY) return body;
  return `…(${body.length - MAX_BODY} earlier characters omitted)\n${body.slice(-MAX_BODY)}`;
}

/** One entry, to go at the end of the file. */
export function evidenceEntry(title: string, source: string, body: string, time = new Date()): string {
  const kept = cutBody(body).replaceAll(FENCE, NO_FENCE);
  const block = kept ? `${FENCE}\n${kept}\n${FENCE}` : '(nothing)';
  return `\n### ${oneLine(title)} (${time.toISOString()}, source: ${source})\n${block}\n`;
}

export function parseJobFile(written: string): ParsedJobFile | null {
  const text = written.replace(/^\uFEFF/, '').replaceAll('\r\n', '\n');
  if (!text.startsWith('# Job ')) return null;
  const [header = ''] = text.split(/^## /m, 1);
  const { pid, exit, ...facts } = Object.fromEntries(
    Array.from(header.matchAll(/^- ([a-z]+): (.*)$/gm), ([, key = '', value = '']) => [key, value]),
  );
  const [, goal = ''] = new RegExp(`^${GOAL}$([^]*?)\\n${EVIDENCE}`, 'm').exec(text) ?? [];
  return {
    ...facts,
    ...(pid !== undefined && { pid: Number(pid) }),
    ...(exit !== undefined && { exit: exit === 'none' ? null : Number(exit) }),
    goal: goal.trim(),
    evidence: asStrings(Array.from(text.matchAll(/^### (.*)$/gm), ([, title]) => title)),
  };
}

/** The paths that the output of `git status --porcelain` names. */
export function porcelainPaths(text: string): string[] {
  return text
    .split(/\r?\n/)
    .filter((line) => line.length > 3)
    .map((line) => line.slice(3).split(' -> ').at(-1) ?? '')
    .map((path) => path.replace(/^"(.*)"$/, '$1').trim())
    .filter(Boolean);
}

/** The paths whose status lines are new. */
export function changedSince(before: string, after: string): string[] {
  const known = new Set(before.split(/\r?\n/));
  const added = after.split(/\r?\n/).filter((line) => !known.has(line));
  return porcelainPaths(added.join('\n'));
}
