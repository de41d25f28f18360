// Keeps a long conversation fast: old pictures are not sent again, and old turns give way to one summary.
import type { AgentImage, AgentTurn } from '../../../../shared/agent/action.ts';
import type { RunStep, TodoItem } from '../../../../shared/agent/run.ts';
import { paragraphs, section } from '../text-blocks.ts';
import { withoutDetail, type HistoryRecord } from './records.ts';
import { historyStyle, renderRunHistory } from './render.ts';

/** The turns that the run loop keeps intact. */
export const KEEP_RECENT_TURNS = 4;
const MIN_TURNS_BETWEEN_COMPACTIONS = 6;
/** A prompt of this size always calls for compaction; so does one that has grown by `HISTORY_TOKENS`. */
const COMPACT_CEILING_TOKENS = 65_000;
const HISTORY_TOKENS = 12_000;

const DEFAULT_TURNS_KEPT = 6;
const MIN_TURNS_KEPT = 2;
const OPEN_PROBLEMS = 3;
const LASTING_PICTURES = 6;
const PICTURE_DROPPED = '[A screenshot from this turn was dropped; look again if you need it.]';

export interface CompactOptions {
  keepRecent?: number;
  records?: readonly HistoryRecord[];
  task?: string;
  /** As Markdown. */
  plan?: string | null;
  todo?: readonly TodoItem[];
}

const hasPictures = (turn: AgentTurn) => Boolean(turn.images?.length);

function withPicturesWhere(
  turns: readonly AgentTurn[],
  isSent: (image: AgentImage, index: number) => boolean,
): AgentTurn[] {
  return turns.map((turn, index) => {
    const { role, text, images = [] } = turn;
    const sent = images.filter((image) => isSent(image, index));
    if (sent.length === images.length) return turn;
    const names = images.flatMap((image) => (image.name && !sent.includes(image) ? image.name : []));
    const note =
      names.length > 0
        ? `[No longer shown: ${names.join(', ')}. Look again if you need them.]`
        : PICTURE_DROPPED;
    return { role, text: `${text}\n\n${note}`, ...(sent.length > 0 && { images: sent }) };
  });
}

/**
 * The copy that is sent to the model. A screen changes, so its picture goes out until the model has replied to it. A file's
 * picture stays true, and the newest of them go out again.
 */
export function wireTurns(turns: readonly AgentTurn[]): AgentTurn[] {
  const newest = turns.findLastIndex(hasPictures);
  const isAnswered = newest < turns.findLastIndex(({ role }) => role === 'assistant');
  const lasting = turns.flatMap(({ images = [] }) => images.filter(({ lasts }) => lasts));
  const kept = new Set(lasting.slice(-LASTING_PICTURES));
  return withPicturesWhere(turns, (image, index) => kept.has(image) || (index === newest && !isAnswered));
}

export function compactDue(promptTokens: number, firstPromptTokens: number, turnsSinceLast: number): boolean {
  if (!(promptTokens > 0) || turnsSinceLast < MIN_TURNS_BETWEEN_COMPACTIONS) return false;
  if (promptTokens > COMPACT_CEILING_TOKENS) return true;
  return firstPromptTokens > 0 && promptTokens - firstPromptTokens > HISTORY_TOKENS;
}

function todoLine({ text, done, skipped }: TodoItem): string {
  const box = done ? '[x]' : skipped ? '[-]' : '[ ]';
  return `  ${box} ${text}${skipped ? ` — skipped: ${skipped}` : ''}`;
}

function historyLines(steps: readonly RunStep[], records: CompactOptions['records']): string[] {
  if (records) return [renderRunHistory(withoutDetail(records), historyStyle())];
  const lines = steps.map(({ summary, ok }) => `- ${summary} (${ok ? 'ok' : 'failed'})`);
  return ['DONE (oldest first):', ...(lines.length > 0 ? lines : ['  nothing yet'])];
}

function closingLines(hasRecords: boolean): string[] {
  return [
    'NOW: the recent turns below are intact. Everything you have done is listed above, one line each —',
    ...(hasRecords
      ? [
          'including whether each action actually changed anything. Trust that list over your memory of it.',
          'Where a line ends in an id, run.recall gets you the full text back; otherwise look again.',
          'Do not repeat an action listed above as done unless you can say why the first one did not take.',
        ]
      : ['if you need something from it, look it up again rather than recalling it.']),
    'Never state a URL, an ID or a count that is not written above or read again.',
  ];
}

/** Rewrites `turns` in place as the opening turn, a summary and the most recent turns. */
export function compact(
  turns: AgentTurn[],
  steps: readonly RunStep[],
  notes: readonly string[],
  { keepRecent = DEFAULT_TURNS_KEPT, records, task, plan, todo = [] }: CompactOptions = {},
): void {
  const keep = Math.max(MIN_TURNS_KEPT, keepRecent);
  const removed = turns.length - keep - 1;
  if (removed <= 0) return;
  const problems = steps.filter(({ ok, error }) => !ok && error).slice(-OPEN_PROBLEMS);
  const text = paragraphs([
    [`[Older history was condensed to keep this conversation fast. ${removed} turns were removed.]`],
    task ? [`TASK: ${task}`] : [],
    plan?.trim() ? ['PLAN (current; this is the job):', plan.trim()] : [],
    section('TODO:', todo.map(todoLine)),
    historyLines(steps, records),
    section(
      'FACTS you wrote down:',
      notes.map((note) => `  ${note}`),
    ),
    section(
      'OPEN problems:',
      problems.map(({ summary, error }) => `  ${summary}: ${error}`),
    ),
    closingLines(Boolean(records)),
  ]);
  turns.splice(1, Infinity, { role: 'user', text }, ...wireTurns(turns.slice(-keep)));
}
