// Counts the work that a run does for the person, and the files that it produces, from its steps. Keeps what those were
// given until the run has ended.
import { emptyUnits, type WorkUnits } from '../../../shared/agent/time-saved/work-units.ts';
import type { ToolCall } from '../../../shared/agent/action.ts';
import { factsOf, type ToolFacts } from '../../../shared/agent/tool-facts.ts';
import { sum } from '../../../shared/basics/numbers.ts';
import { asList, asRecord, asString, asTrimmed, type UnknownRecord } from '../../../shared/basics/records.ts';
import { countWords } from '../../../shared/text/letters.ts';

const MAX_FINISHED = 40;
const MAX_WORDS_PER_READ = 20_000;
const CELLS_PER_ROW = 5;
const SEARCHED_CHARS = 4000;
const MAX_PATHS = 3;
const MAX_CALLS = 200;

const TEXT_ARGUMENTS = [
  'value',
  'text',
  'markdown',
  'content',
  'body',
  'message',
  'html',
  'caption',
  'description',
  'notes',
];

const PATH_START = String.raw`(?:[a-z]:\\|~[\\/]|(?<![\w:/.])/)`;
const OUTPUT_EXTENSION = 'docx|xlsx|pptx|pdf|png|jpg|jpeg|webp|gif|csv|txt|md|mp4|mov|webm|mp3|wav|m4a|zip';
const OUTPUT_PATH = new RegExp(String.raw`${PATH_START}[^\r\n"'<>|*?]*?\.(?:${OUTPUT_EXTENSION})\b`, 'gi');

export interface RunWork {
  units: WorkUnits;
  outputs: string[];
}

/** What a step will have done if it succeeds. */
interface PendingStep {
  tool: string;
  words: number;
  messages: number;
  rows: number;
  path: string;
}

interface LiveWork extends RunWork {
  calls: ToolCall[];
  pending: Map<number, PendingStep>;
}

const live = new Map<string, LiveWork>();
/** Oldest first. */
const finished = new Map<string, RunWork>();

function messagesIn({ sends }: Partial<ToolFacts>, { action }: UnknownRecord): number {
  return typeof sends === 'object' && sends.actions.includes(asTrimmed(action).toLowerCase()) ? 1 : 0;
}

/** Tools that fill tables take them as rows, as sheets of rows, as records or as single cells. */
function rowsIn({ rows, sheets, records, cells }: UnknownRecord): number {
  const inSheets = sum(asList(sheets).map((sheet) => asList(asRecord(sheet).rows).length));
  const single = Array.isArray(cells) ? cells.length : Object.keys(asRecord(cells)).length;
  return asList(rows).length + inSheets + asList(records).length + Math.ceil(single / CELLS_PER_ROW);
}

function pathsInAnswer(text: string): string[] {
  const paths = text.slice(0, SEARCHED_CHARS).match(OUTPUT_PATH) ?? [];
  return [...new Set(paths)].slice(0, MAX_PATHS);
}

export function noteStepStart(runId: string, n: number, tool: string, given: unknown): void {
  if (!runId || !tool) return;
  const args = asRecord(given);
  const facts: Partial<ToolFacts> = factsOf(tool) ?? {};
  const tally: LiveWork = live.get(runId) ?? {
    units: emptyUnits(),
    outputs: [],
    calls: [],
    pending: new Map(),
  };
  live.set(runId, tally);
  if (tally.calls.length < MAX_CALLS) tally.calls.push({ tool, args });
  tally.pending.set(n, {
    tool,
    words: facts.words === 'written' ? sum(TEXT_ARGUMENTS.map((key) => countWords(asString(args[key])))) : 0,
    messages: messagesIn(facts, args),
    rows: rowsIn(args),
    path: facts.writes ? asTrimmed(args[facts.writes]) : '',
  });
}

export function noteStepEnd(runId: string, n: number, tool: string, ok: boolean, text = ''): void {
  const tally = live.get(runId);
  const step = tally?.pending.get(n);
  tally?.pending.delete(n);
  if (!tally || !ok) return;
  const { units } = tally;
  const { words, answers } = factsOf(tool) ?? {};
  if (words === 'read') units.wordsRead += Math.min(MAX_WORDS_PER_READ, countWords(text));
  if (step?.tool !== tool) return;
  units.wordsWritten += step.words;
  units.messagesSent += step.messages;
  units.rows += step.rows;
  const answered = answers === 'file' ? pathsInAnswer(text) : [];
  tally.outputs = [...new Set([...tally.outputs, ...(step.path ? [step.path] : answered)])];
}

/** Ends the run's tally. */
export function takeWork(runId: string): RunWork & Pick<LiveWork, 'calls'> {
  const { units = emptyUnits(), outputs = [], calls = [] } = live.get(runId) ?? {};
  live.delete(runId);
  finished.delete(runId);
  finished.set(runId, { units, outputs });
  for (const oldest of [...finished.keys()].slice(0, -MAX_FINISHED)) finished.delete(oldest);
  return { units, outputs, calls };
}

export function outputsOf(runId: string): string[] {
  return [...((finished.get(runId) ?? live.get(runId))?.outputs ?? [])];
}
