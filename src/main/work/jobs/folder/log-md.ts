// LOG.md: every run, piece of evidence, send and event of a job. It is what keeps a job from sending twice.
import { PROOF_KINDS } from '../../../../shared/agent/proof.ts';
import {
  asNumber,
  asString,
  asStrings,
  isOneOf,
  oneOf,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { ACTION_STATES, type LogEntry, type LogNote } from '../record/model.ts';
import { oneLine } from '../record/text.ts';
import { commentFor, readComment } from './item-comment.ts';
import { linesOf, writeTime } from './lines.ts';

const HEADER = '# Log\n\nOne line per run, action and event, oldest first.\n\n';
const SHOWN_CHARS = 200;
const EVENT_CHARS = 300;
const OBSERVED_SOURCES = ['filesystem', 'tool', 'dom', 'transition'] as const;

/** Every save writes the whole log, and a log only grows, so each entry is rendered and encoded once. */
const rendered = new WeakMap<readonly LogEntry[], { count: number; room: Buffer; length: number }>();

function describeNote(entry: LogEntry): string {
  const shown = (text: string) => oneLine(text, SHOWN_CHARS);
  switch (entry.kind) {
    case 'run':
      return `run — ${entry.proved ? 'proved' : shown(entry.outcome)} · $${entry.costUsd.toFixed(4)} · ${Math.round(entry.ms / SECOND_MS)}s — ${shown(entry.note)}`;
    case 'evidence':
      return `evidence (${entry.proves}, ${entry.source}) — ${shown(entry.claim)}`;
    case 'external':
      return `${entry.state} — ${shown(entry.title)}${entry.ref && ` → ${shown(entry.ref)}`}`;
    default:
      return oneLine(entry.text, EVENT_CHARS);
  }
}

function describeEntry(entry: LogEntry): string {
  return `${writeTime(entry.at)} · ${entry.milestoneId ?? 'job'} · ${describeNote(entry)}`;
}

function logLine(entry: LogEntry): string {
  return `- ${describeEntry(entry)} ${commentFor(entry)}\n`;
}

/** In UTF-8. */
export function renderLogMd(entries: readonly LogEntry[]): Buffer {
  const earlier = rendered.get(entries) ?? { count: 0, room: Buffer.from(HEADER), length: HEADER.length };
  const added = entries.slice(earlier.count).map(logLine).join('');
  const length = earlier.length + Buffer.byteLength(added);
  // Twice the room that is needed, so that a save seldom has to copy what is there.
  const room = length <= earlier.room.length ? earlier.room : Buffer.concat([earlier.room], 2 * length);
  room.write(added, earlier.length);
  rendered.set(entries, { count: entries.length, room, length });
  return room.subarray(0, length);
}

function readNote(stored: UnknownRecord): LogNote | null {
  const { kind, proves } = stored;
  const text = (field: string) => asString(stored[field]);
  switch (kind) {
    case 'run':
      return {
        kind,
        runId: text('runId'),
        outcome: text('outcome'),
        proved: stored.proved === true,
        costUsd: asNumber(stored.costUsd),
        ms: asNumber(stored.ms),
        note: text('note'),
        refs: asStrings(stored.refs),
      };
    case 'evidence':
      if (!isOneOf(proves, PROOF_KINDS)) return null;
      return { kind, proves, source: oneOf(stored.source, OBSERVED_SOURCES, 'model'), claim: text('claim') };
    case 'external':
      // An action whose fate cannot be read may have gone through.
      return {
        kind,
        key: text('key'),
        state: oneOf(stored.state, ACTION_STATES, 'approved'),
        title: text('title'),
        ref: text('ref'),
      };
    case 'event':
      return { kind, text: text('text') };
    default:
      return null;
  }
}

function readEntry(line: string): LogEntry | null {
  const stored = line.startsWith('- ') ? readComment(line) : null;
  const note = stored && readNote(stored);
  return (
    note && { ...stored, ...note, at: asNumber(stored.at), milestoneId: asString(stored.milestoneId) || null }
  );
}

export function parseLogMd(text: string): LogEntry[] {
  return linesOf(text).flatMap((line) => readEntry(line) ?? []);
}

/** Whether the text holds lines that the entries read from it do not account for. */
export function hasUnreadLines(text: string, entries: readonly LogEntry[]): boolean {
  const headerLines = linesOf(HEADER);
  return linesOf(text).filter((line) => !headerLines.includes(line)).length > entries.length;
}
