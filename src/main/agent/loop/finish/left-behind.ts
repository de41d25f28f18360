// What a run has found and changed, for the run that carries its conversation on. It lasts as long as the program runs.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { type FileStamp, sameStamp, stampOf } from '../../../core/store/file-stamp.ts';
import type { HistoryRecord } from '../../reasoning/history/records.ts';
import { failureCode, MAYBE_DONE_CODE } from '../../tools/failure.ts';
import { classifyAction } from '../../safety/action-class.ts';
import type { RanStep } from '../../safety/reply-guard.ts';
import type { CitedSource } from '../../tools/cited-sources.ts';
import { readsConnector } from '../../tools/guards.ts';
import type { RunSession } from '../session.ts';

const RUNS_KEPT = 12;
/** What was looked for, and what came of a change: where the file is, and where its earlier version. */
const BRIEF_CHARS = 500;
/** `content` is what was found, and what was written to others. */
interface Room {
  content: number;
  all: number;
}
const ROOM: Room = { content: 2000, all: 6000 };
/** After a question the work itself goes on, with the texts and the rules that it is about. */
const ROOM_FOR_THE_REST: Room = { content: 8000, all: 24_000 };

interface LeftFile {
  path: string;
  stamp: FileStamp | undefined;
}

/** A step and its answer as the next run is told of them. */
interface LeftStep {
  text: string;
  /** Absent where the answer was cut, or nobody knows what came of the step. */
  given?: RanStep;
  /** Nobody knows what came of it. */
  inDoubt?: ToolCall;
}

const left = new Map<string, readonly LeftStep[]>();
/** What each run wrote, by the keys of `wrote`. */
const files = new Map<string, ReadonlyMap<string, LeftFile>>();
/** The documents that stand under a mark in what each run found. */
const cited = new Map<string, readonly CitedSource[]>();

/** What these answer is told to the next run where it needs it. */
const TOLD_AGAIN = wordSet('tools.describe run.recall');

const isInDoubt = (result: string) => failureCode(result) === MAYBE_DONE_CODE;

function leftBy(
  { action: tool, args, detail, result, ok, shows }: HistoryRecord,
  { content }: Room,
): LeftStep {
  const reads = readsConnector(tool, args) || classifyAction({ tool, args }) === 'read';
  // What was written into a file stands there.
  const isInFile = factsOf(tool)?.changes !== undefined;
  const whole = detail ?? result;
  const answer = cutWithEllipsis(whole, reads ? content : BRIEF_CHARS);
  const asked = cutWithEllipsis(JSON.stringify(args), reads || isInFile ? BRIEF_CHARS : content);
  return {
    text: `${tool} ${asked} -> ${answer}`,
    ...(ok && answer === whole && { given: { tool, args, ok, shows } }),
    ...(isInDoubt(whole) && { inDoubt: { tool, args } }),
  };
}

/** The newest that fit, in the order in which they came. */
function newestOf(all: readonly LeftStep[], room: number): LeftStep[] {
  const from = all.findLastIndex(({ text }) => (room -= text.length) < 0) + 1;
  return all.slice(from);
}

const isUnchanged = ({ path, stamp }: LeftFile) => sameStamp(stamp, stampOf(path));

/** `isOpen`: the run has ended on a question. */
export function noteLeftBehind(run: RunSession, isOpen = false): void {
  const { task, history, heard, wrote } = run;
  const room = isOpen ? ROOM_FOR_THE_REST : ROOM;
  const from = task.follows?.from ?? '';
  const stillOurs = [...(files.get(from) ?? [])].filter(([, file]) => isUnchanged(file));
  const written = [...wrote].map(([key, path]) => [key, { path, stamp: stampOf(path) }] as const);
  setKeepingLast(files, task.id, new Map([...stillOurs, ...written]), RUNS_KEPT);
  setKeepingLast(cited, task.id, run.cited, RUNS_KEPT);
  const earlier = left.get(from) ?? [];
  // What may have gone through has to be looked for.
  const own = history
    .filter(
      ({ action, ok, detail, result }) => (ok || isInDoubt(detail ?? result)) && !TOLD_AGAIN.has(action),
    )
    .map((record) => leftBy(record, room));
  const said = heard.map((words) => ({ text: `The user said meanwhile: ${JSON.stringify(words)}` }));
  setKeepingLast(left, task.id, newestOf([...earlier, ...said, ...own], room.all), RUNS_KEPT);
}

/** For what Dorvane did without a run, as if one had called the tool. */
export function noteOwnStep(runId: string, tool: string, args: object, answer: string): void {
  setKeepingLast(left, runId, [{ text: `${tool} ${JSON.stringify(args)} -> ${answer}` }], RUNS_KEPT);
}

/** Whether that run, or one before it in its conversation, wrote the file, and nobody has changed it since. */
export function isAsLeftBy(runId: string | undefined, key: string): boolean {
  const file = files.get(runId ?? '')?.get(key);
  return file !== undefined && isUnchanged(file);
}

export const citedBy = (runId = ''): readonly CitedSource[] => cited.get(runId) ?? [];

/** Step by step. Empty for a run that left nothing, or that ended before the program was last started. */
export function stepsLeftBy(runId = ''): string[] {
  return (left.get(runId) ?? []).map(({ text }) => text);
}

export const leftBehindBy = (runId?: string): string => stepsLeftBy(runId).join('\n');

/** The steps whose whole answers the run has been given: its own, and those of the run that it goes on from. */
export function stepsGiven({ task: { follows, retryOf }, history }: RunSession): RanStep[] {
  const before = left.get(follows?.from ?? retryOf?.from ?? '') ?? [];
  return [
    ...before.flatMap(({ given }) => given ?? []),
    ...history.map(({ action: tool, args, ok, shows }) => ({ tool, args, ok, shows })),
  ];
}

/** What a step acts on: its arguments but for the text of a message, which is worded anew each time. */
function aimOf({ tool, args }: ToolCall): string {
  const { sends } = factsOf(tool) ?? {};
  const texts = typeof sends === 'object' ? ['subject', sends.textKey, sends.textAlias] : [];
  const aim = Object.entries(args).filter(([key]) => !texts.includes(key));
  return JSON.stringify([tool, ...aim.sort(([one], [other]) => one.localeCompare(other))]);
}

/** Whether this run, or one that it goes on from, has tried the same and got no answer. */
export function mayHaveGone(
  { task: { follows, retryOf, earlierRuns = [] }, history }: RunSession,
  call: ToolCall,
): boolean {
  const before = [follows?.from, retryOf?.from, ...earlierRuns].flatMap((id) => left.get(id ?? '') ?? []);
  return [...before, ...history.map((record) => leftBy(record, ROOM))].some(
    ({ inDoubt }) => inDoubt && aimOf(inDoubt) === aimOf(call),
  );
}
