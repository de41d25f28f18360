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
import { ruleHints, rulesFor } from '../rules/apply-rules.ts';
import type { SpeakerTurn } from '../speakers/turns.ts';
import { foundItems } from './found-items.ts';
import { writeIn } from './meeting-language.ts';
import { withNextPart } from './second-readings.ts';
import type { AskJson } from './write-up-questions.ts';

const log = logger('meet');

const BRIEF = serverPrompt('meet-extract', 2);
const ANSWER_TOKENS = 4000;
const WINDOW_TURNS = 30;
const OVERLAP_TURNS = 4;
const USUAL_CONFIDENCE = 0.7;
const MIN_TEXT_CHARS = 4;
/** Of about an hour. */
const KNOWN_ITEMS = 80;

export interface Quoted {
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
  /** Those of the user's rules that are about it. */
  rules: MeetingRule[];
  /** Work on a program, as developers keep it on their list of issues. */
  isSoftware: boolean;
}

export interface UnclearPhrase {
  turn: number;
  phrase: string;
  question: string;
  taskTitle: string;
}

export interface Extracted {
  /** Some have no words but those that were said. */
  key: ExtractedStatement[];
  tasks: ExtractedTask[];
  unclear: UnclearPhrase[];
  decisions: ExtractedStatement[];
  open: ExtractedStatement[];
  /** What became of earlier plans. It is told to nobody, and shows what no longer holds. */
  news: ExtractedStatement[];
}

export interface Extraction extends Extracted {
  /** How many windows there were, and how many of them the model did not answer for. */
  windows: number;
  unanswered: number;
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
function readWindow(answer: unknown, rules: readonly MeetingRule[]): Extracted {
  const { key, tasks, unclear, decisions, open, news } = asRecord(answer);
  return {
    key: asList(key)
      .filter(isRecord)
      .map((point) => ({ ...quoted(point), text: toText(point.text).trim() })),
    tasks: asList(tasks)
      .filter(isRecord)
      .map((task) => ({
        ...quoted(task),
        title: toText(task.title).trim(),
        owner: toText(task.owner).trim(),
        due: toText(task.due),
        when: toText(task.when).trim(),
        confidence: clamp(asNumber(task.confidence, USUAL_CONFIDENCE), 0, 1),
        rules: rulesFor(task.rules, rules),
        isSoftware: task.software === true,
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
    news: readStatements(news),
  };
}

const NOTHING: Extracted = { key: [], tasks: [], unclear: [], decisions: [], open: [], news: [] };

/** The turns that each window begins with. */
function windowStarts(turns: number): number[] {
  const starts = turns > 0 ? [0] : [];
  while ((starts.at(-1) ?? 0) + WINDOW_TURNS < turns)
    starts.push((starts.at(-1) ?? 0) + WINDOW_TURNS - OVERLAP_TURNS);
  return starts;
}

/** Of two readings of one task, the surer holds, with a deadline that only the other has. */
function joinTasks(earlier: ExtractedTask, later: ExtractedTask): ExtractedTask {
  const [surer, other] = later.confidence > earlier.confidence ? [later, earlier] : [earlier, later];
  return { ...surer, due: surer.due || other.due, when: surer.when || other.when };
}

function withWindow(found: Extraction, read: Extracted, turns: readonly SpeakerTurn[]): Extraction {
  const statements = {
    turns,
    textOf: ({ text }: ExtractedStatement) => text,
    join: (earlier: ExtractedStatement) => earlier,
  };
  return {
    ...found,
    key: withNextPart(found.key, read.key, {
      turns,
      textOf: ({ quote }) => quote,
      join: (earlier) => earlier,
    }),
    tasks: withNextPart(found.tasks, read.tasks, {
      turns,
      textOf: ({ title, owner }) => `${title} ${owner}`,
      join: joinTasks,
    }),
    unclear: [...found.unclear, ...read.unclear],
    decisions: withNextPart(found.decisions, read.decisions, statements),
    open: withNextPart(found.open, read.open, statements),
    news: withNextPart(found.news, read.news, statements),
  };
}

/** By which the model turns a spoken day into a date. */
export function todayLine(startedAt: Date): string {
  const weekday = startedAt.toLocaleDateString('en-GB', { weekday: 'long' });
  return `Today is ${weekday}, ${localDayKey(startedAt)}. Use it to turn any spoken date into YYYY-MM-DD.`;
}

/** Whoever reads only a later part could not tell which month "the 4th" is in. */
function foundBefore(found: Extracted): string {
  const items = foundItems(found).slice(-KNOWN_ITEMS);
  if (items.length === 0) return '';
  return ['Found before this part:', ...items.map(({ text }) => `- ${text}`), '', ''].join('\n');
}

interface ExtractOptions {
  ask: AskJson;
  startedAt: Date;
  /** In which everything is written. */
  language: string;
  /** That are switched on. */
  rules: readonly MeetingRule[];
  signal?: AbortSignal;
  progress(status: Sayable): void;
}

export async function extract(
  turns: readonly SpeakerTurn[],
  { ask, startedAt, language, rules, signal, progress }: ExtractOptions,
): Promise<Extraction> {
  const system = `${BRIEF}${ruleHints(rules)}\n\n${todayLine(startedAt)}\n\n${writeIn(language)}`;
  const starts = windowStarts(turns.length);
  let found: Extraction = { ...NOTHING, windows: starts.length, unanswered: 0 };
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
    const brief = starts.length > 1 ? `${system}\n\nThis is part ${part}.` : system;
    const answer = await ask(brief, `${foundBefore(found)}${text}`, {
      label: 'extract',
      maxTokens: ANSWER_TOKENS,
      // A part that was not read before this one may have been read when the question comes again.
      keepAs: `${brief}\n${text}`,
    });
    if (answer === null) {
      log.warn(`extract: the model did not answer for ${text.length} characters of transcript`);
      found.unanswered++;
      continue;
    }
    const read = readWindow(answer, rules);
    found = withWindow(found, read, turns);
    const counts = `${read.tasks.length} task(s), ${read.key.length} key point(s), ${read.unclear.length} unclear`;
    log.info(`extract: window ${part}, ${text.length} chars → ${counts}`);
  }
  return found;
}
