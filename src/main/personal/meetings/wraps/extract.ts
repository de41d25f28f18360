// Reads tasks, decisions, open questions and key points out of the transcript, a window of turns at a time.
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  asList,
  asNumber,
  asRecord,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { localDayKey } from '../../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import type { MeetingRule } from '../../../../shared/meetings/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { ruleHints } from '../rules/apply-rules.ts';
import type { SpeakerTurn } from '../speakers/turns.ts';
import type { AskJson } from './write-up-questions.ts';

const log = logger('meet');

const BRIEF = serverPrompt('meet-extract', 1);
const ANSWER_TOKENS = 2000;
const WINDOW_TURNS = 30;
const OVERLAP_TURNS = 4;
const USUAL_CONFIDENCE = 0.7;
const MIN_TEXT_CHARS = 4;

interface Quoted {
  /** The number of the turn; -1 when the model named none. */
  turn: number;
  quote: string;
}

export interface ExtractedStatement extends Quoted {
  text: string;
}

export interface ExtractedTask extends Quoted {
  title: string;
  owner: string;
  due: string;
  /** The deadline as it was said. */
  when: string;
  confidence: number;
}

export interface UnclearPhrase {
  turn: number;
  phrase: string;
  question: string;
  taskTitle: string;
}

export interface Extracted {
  key: Quoted[];
  tasks: ExtractedTask[];
  unclear: UnclearPhrase[];
  decisions: ExtractedStatement[];
  open: ExtractedStatement[];
}

export interface Extraction extends Extracted {
  /** How many windows there were, and how many of them the model did not answer for. */
  windows: number;
  unanswered: number;
  /** Why the provider did not answer. */
  problem?: Sayable;
}

function quoted({ turn, quote }: UnknownRecord): Quoted {
  return { turn: asNumber(turn, -1), quote: toText(quote) };
}

function readStatements(value: unknown): ExtractedStatement[] {
  return asList(value)
    .filter(isRecord)
    .map((item) => ({ ...quoted(item), text: toText(item.text).trim() }))
    .filter(({ text }) => text.length >= MIN_TEXT_CHARS);
}

/** A field that is missing or of another type is empty. */
function readWindow(answer: unknown): Extracted {
  const { key, tasks, unclear, decisions, open } = asRecord(answer);
  return {
    key: asList(key).filter(isRecord).map(quoted),
    tasks: asList(tasks)
      .filter(isRecord)
      .map((task) => ({
        ...quoted(task),
        title: toText(task.title).trim(),
        owner: toText(task.owner).trim(),
        due: toText(task.due),
        when: toText(task.when).trim(),
        confidence: clamp(asNumber(task.confidence, USUAL_CONFIDENCE), 0, 1),
      })),
    unclear: asList(unclear)
      .filter(isRecord)
      .map((item) => ({
        turn: asNumber(item.turn, -1),
        phrase: toText(item.phrase).trim(),
        question: toText(item.question).trim(),
        taskTitle: toText(item.taskTitle).trim(),
      })),
    decisions: readStatements(decisions),
    open: readStatements(open),
  };
}

/** Of a meeting that no model has read. */
export function nothingRead(problem?: Sayable): Extraction {
  const found = { key: [], tasks: [], unclear: [], decisions: [], open: [] };
  return { ...found, windows: 1, unanswered: 1, ...(problem && { problem }) };
}

/** The turns that each window begins with. */
function windowStarts(turns: number): number[] {
  const starts = turns > 0 ? [0] : [];
  while ((starts.at(-1) ?? 0) + WINDOW_TURNS < turns)
    starts.push((starts.at(-1) ?? 0) + WINDOW_TURNS - OVERLAP_TURNS);
  return starts;
}

interface ExtractOptions {
  ask: AskJson;
  startedAt: Date;
  rules: readonly MeetingRule[];
  signal?: AbortSignal;
  progress(status: Sayable): void;
}

export async function extract(
  turns: readonly SpeakerTurn[],
  { ask, startedAt, rules, signal, progress }: ExtractOptions,
): Promise<Extraction> {
  const weekday = startedAt.toLocaleDateString('en-GB', { weekday: 'long' });
  const today = `Today is ${weekday}, ${localDayKey(startedAt)}. Use it to turn any spoken date into YYYY-MM-DD.`;
  const system = `${BRIEF}${ruleHints(rules)}\n\n${today}`;
  const starts = windowStarts(turns.length);
  const found: Extraction = {
    key: [],
    tasks: [],
    unclear: [],
    decisions: [],
    open: [],
    windows: starts.length,
    unanswered: 0,
  };
  for (const [at, start] of starts.entries()) {
    if (signal?.aborted) break;
    const part = `${at + 1} of ${starts.length}`;
    progress(
      starts.length > 1
        ? said('Reading part {part} of {count}', { part: at + 1, count: starts.length })
        : said('Reading the transcript'),
    );
    const text = turns
      .slice(start, start + WINDOW_TURNS)
      .map((turn, offset) => `[${start + offset}] ${turn.speaker}: ${turn.text}`)
      .join('\n');
    let problem: Sayable | undefined;
    const answer = await ask(system, text, {
      label: 'extract',
      maxTokens: ANSWER_TOKENS,
      onProblem: (sentence) => (problem = sentence),
    });
    if (answer === null) {
      found.problem ??= problem;
      log.warn(`extract: the model did not answer for ${text.length} characters of transcript`);
      found.unanswered++;
      continue;
    }
    const { key, tasks, unclear, decisions, open } = readWindow(answer);
    found.key.push(...key);
    found.tasks.push(...tasks);
    found.unclear.push(...unclear);
    found.decisions.push(...decisions);
    found.open.push(...open);
    const counts = `${tasks.length} task(s), ${key.length} key point(s), ${unclear.length} unclear`;
    log.info(`extract: window ${part}, ${text.length} chars → ${counts}`);
  }
  return found;
}
