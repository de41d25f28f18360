// Past runs as the sessions window lists them: summed up, folded into conversations, searched and grouped by day.
import { sum } from '../../basics/numbers.ts';
import { type Search, searchFor, searchForm } from '../../language/search.ts';
import { fillPlaceholders, said, type Said, type Sayable } from '../../language/said.ts';
import { conversationOf, isRoutineRun, type RunRow } from '../run-row.ts';
import { runSavedMs } from '../time-saved/saved.ts';
import { dayLabel } from './session-labels.ts';

type SessionTone = 'good' | 'mixed' | 'bad' | 'quiet';

export interface SessionRow {
  id: string;
  task: string;
  /** When it started; 0 when that cannot be read. */
  at: number;
  ms: number;
  status: string;
  label: Sayable;
  tone: SessionTone;
  result: string;
  closing?: Said;
  options?: string[];
  steps: number;
  failed: number;
  calls: number;
  dollars: number;
  scheduled: boolean;
  savedMs: number;
  conversation?: string;
  /** On the row that stands for a conversation: its older runs, oldest first. */
  earlier?: Pick<SessionRow, 'id' | 'task' | 'result' | 'closing' | 'at'>[];
}

const UNFINISHED = { label: said('Unfinished'), tone: 'bad' } as const;

const STATUS_WORDS = new Map<string, Pick<SessionRow, 'label' | 'tone'>>([
  ['done', { label: said('Done'), tone: 'good' }],
  ['partly', { label: said('Partly'), tone: 'mixed' }],
  ['asked', { label: said('Asked'), tone: 'mixed' }],
  ['answered', { label: said('Answered'), tone: 'quiet' }],
  ['unfinished', UNFINISHED],
  ['limit', { label: said('Limit'), tone: 'bad' }],
  ['handed-off', { label: said('In the background'), tone: 'mixed' }],
  ['stopped', { label: said('Stopped'), tone: 'quiet' }],
]);

const newestFirst = (first: SessionRow, second: SessionRow) => second.at - first.at;

function summariseRun(run: RunRow): SessionRow {
  const status = run.outcome ?? (run.ok ? 'done' : 'unfinished');
  const { label, tone } = STATUS_WORDS.get(status) ?? UNFINISHED;
  return {
    id: run.id,
    task: run.task.trim(),
    at: Date.parse(run.startedAt) || 0,
    ms: Math.max(0, Math.round(run.ms)),
    status,
    label: run.outcomeLabel?.trim() || label,
    tone,
    result: run.result.trim(),
    ...(run.closing && { closing: run.closing }),
    ...(run.options && { options: run.options }),
    steps: run.steps.length,
    failed: run.steps.filter(({ ok }) => !ok).length,
    calls: run.usage.calls,
    dollars: run.usage.dollars ?? 0,
    scheduled: isRoutineRun(run),
    savedMs: runSavedMs(run),
    ...(run.conversation && { conversation: run.conversation }),
  };
}

export function summariseRuns(runs: readonly RunRow[]): SessionRow[] {
  return runs.map(summariseRun).sort(newestFirst);
}

export function totalsOf(rows: readonly SessionRow[]) {
  const total = (key: 'ms' | 'savedMs' | 'dollars' | 'steps') => sum(rows.map((row) => row[key]));
  return {
    runs: rows.length,
    done: rows.filter(({ status }) => status === 'done').length,
    ms: total('ms'),
    savedMs: total('savedMs'),
    dollars: total('dollars'),
    steps: total('steps'),
  };
}

/** By all that was said in the conversation, which opens with all of it. */
function matchesSession({ earlier = [], ...latest }: SessionRow, wanted: Search): boolean {
  const text = [...earlier, latest].map(({ task, result }) => `${task}\n${result}`).join('\n');
  return wanted.isIn(searchForm(text));
}

export function filterSessions(rows: readonly SessionRow[], query: string): SessionRow[] {
  const wanted = searchFor(query);
  return rows.filter((row) => matchesSession(row, wanted));
}

/** One row for each conversation: its latest run, with the time that all of them saved. */
export function threadRows(rows: readonly SessionRow[]): SessionRow[] {
  const conversations = Map.groupBy(rows.toSorted(newestFirst), conversationOf);
  return [...conversations.values()].flatMap(([latest, ...older]) => {
    if (!latest) return [];
    const earlier = older.reverse().map(({ id, task, result, closing, at }) => ({
      id,
      task,
      result,
      ...(closing && { closing }),
      at,
    }));
    const savedMs = sum([latest, ...older].map((row) => row.savedMs));
    return earlier.length > 0 ? { ...latest, savedMs, earlier } : latest;
  });
}

export function groupByDay(
  rows: readonly SessionRow[],
  now: number,
  locale?: string,
): { day: string; label: Sayable; rows: SessionRow[] }[] {
  const days: { day: string; label: Sayable; rows: SessionRow[] }[] = [];
  for (const row of rows) {
    const label = dayLabel(row.at, now, locale);
    const day = fillPlaceholders(label);
    const last = days.at(-1);
    if (last?.day === day) last.rows.push(row);
    else days.push({ day, label, rows: [row] });
  }
  return days;
}
