// The short record that a run keeps of every step, and the cutting down of long results. Both point at the full
// text by an id that `run.recall` answers to.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const RESULT_CHARS = 200;
const SUMMARY_LEAD_CHARS = 120;
/** Quicker steps are recorded without a duration. */
const NOTABLE_MS = 1000;
const FAILURE_PREFIX = /^\s*FAILED(?:\s*(\[[A-Z0-9_]+\]))?\s*:\s*/;

const OBSERVATION_WIRE_CHARS = 8000;
const MAX_ASKED_CHARS = 20_000;
/** Cutting off less than this saves nothing, once the notice is added. */
const CLIP_SLACK_CHARS = 400;
/** A line break beyond this share of the limit is a better place to cut. */
const LINE_BREAK_SHARE = 0.8;

export interface HistoryRecord {
  /** Counted from 1. */
  step: number;
  action: string;
  args: UnknownRecord;
  /** The tool's answer in one line. */
  result: string;
  ok: boolean;
  /** What the change check said of the step; the run loop fills it in afterwards. */
  effect?: 'CHANGED' | 'NO_CHANGE';
  ms?: number;
  /** Present when `result` is only a summary. */
  observationId?: string;
  /** The tool's whole answer. */
  detail?: string;
  /** The ids of the messages that stand whole in it. */
  shows?: readonly string[];
}

export interface RecordInput extends Pick<
  HistoryRecord,
  'step' | 'action' | 'ok' | 'effect' | 'ms' | 'observationId' | 'shows'
> {
  args?: UnknownRecord;
  text: string;
  /** False leaves the whole answer out. */
  keepDetail?: boolean;
}

export function withThousands(count: number): string {
  return String(count).replace(/\B(?=(?:\d{3})+$)/g, ',');
}

const stepNumber = (step: number) => (Number.isFinite(step) ? Math.max(0, Math.trunc(step)) : 0);

export function observationIdFor(step: number): string {
  return `obs_${stepNumber(step)}`;
}

function summarise(text: string, ok: boolean, id: string): Pick<HistoryRecord, 'result' | 'observationId'> {
  const [prefix = '', code = ''] = FAILURE_PREFIX.exec(text) ?? [];
  const line = (words: string) => collapseSpaces(`${code} ${words}`) || (ok ? 'ok' : 'failed');
  const rest = text.slice(prefix.length);
  if (text.length <= RESULT_CHARS && !text.includes('\n')) return { result: line(rest) };
  return {
    result: `${line(cutText(rest, SUMMARY_LEAD_CHARS))} — ${withThousands(text.length)} chars, id ${id}`,
    observationId: id,
  };
}

export function toRecord(input: RecordInput): HistoryRecord {
  const { step, action, args = {}, text, ok, effect, ms = 0, keepDetail = true, shows } = input;
  return {
    step: stepNumber(step),
    action,
    args,
    ok,
    ...summarise(text, ok, input.observationId ?? observationIdFor(step)),
    ...(effect && { effect }),
    ...(ms >= NOTABLE_MS && { ms: Math.round(ms / 100) * 100 }),
    ...(keepDetail && text && { detail: text }),
    ...(shows && { shows }),
  };
}

export function withoutDetail(records: readonly HistoryRecord[]): HistoryRecord[] {
  return records.map(({ detail, ...record }) => record);
}

/** How much of a tool's result the model gets. `maxChars` is the call's own argument, whatever the model put there. */
export function charsShown(maxChars: unknown): number {
  const asked = typeof maxChars === 'number' || typeof maxChars === 'string' ? Number(maxChars) : 0;
  return clamp(asked || 0, OBSERVATION_WIRE_CHARS, MAX_ASKED_CHARS);
}

export function clipObservation(tool: string, text: string, id: string, maxChars?: unknown): string {
  const limit = charsShown(maxChars);
  if (tool === 'run.recall' || text.length <= limit + CLIP_SLACK_CHARS) return text;
  const head = cutText(text, limit);
  const lineBreak = head.lastIndexOf('\n');
  const shown = lineBreak > limit * LINE_BREAK_SHARE ? head.slice(0, lineBreak) : head;
  return (
    `${shown}\n[… ${text.length - shown.length} more characters not shown. run.recall {"id":"${id}"} returns the whole result; ` +
    'for a page, reading just the part you need (a selector, or a search) is cheaper.]'
  );
}
