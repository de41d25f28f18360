// The work of a run, counted in units that a person's time can be put on.
import { asNumber } from '../../basics/records.ts';
import { hasLetterOrDigit } from '../../text/letters.ts';
import { wordSet } from '../../text/word-sets.ts';
import type { RunStep } from '../run.ts';

export interface WorkUnits {
  wordsWritten: number;
  wordsRead: number;
  pagesRead: number;
  searches: number;
  messagesSent: number;
  rows: number;
  filesWritten: number;
  filesMoved: number;
  events: number;
  codeJobs: number;
  actions: number;
}

export type CountedStep = Pick<RunStep, 'tool' | 'ok' | 'summary'>;

export function mapUnits(count: (unit: keyof WorkUnits) => number): WorkUnits {
  return {
    wordsWritten: count('wordsWritten'),
    wordsRead: count('wordsRead'),
    pagesRead: count('pagesRead'),
    searches: count('searches'),
    messagesSent: count('messagesSent'),
    rows: count('rows'),
    filesWritten: count('filesWritten'),
    filesMoved: count('filesMoved'),
    events: count('events'),
    codeJobs: count('codeJobs'),
    actions: count('actions'),
  };
}

export function emptyUnits(): WorkUnits {
  return mapUnits(() => 0);
}

/** Two counts of the same work: the larger one saw more of it. */
export function mergeUnits(first: Partial<WorkUnits> = {}, second: Partial<WorkUnits> = {}): WorkUnits {
  return mapUnits((unit) => Math.max(asNumber(first[unit]), asNumber(second[unit])));
}

const NOT_WORK = [
  /^(?:confirm|say|done|ask|think|plan|todo|wait|narrate)\b/i,
  /^(?:memory|skills|tools|run|history|time|signin)\./i,
  /^(?:note|clipboard\.shelf|dorvane\.(?:status|help|lists)|files\.wait)$/i,
  /\.(?:state|status|list|pages|debug|check)$/i,
];

const TOOL_UNITS: readonly [unit: keyof WorkUnits, tools: ReadonlySet<string>][] = [
  [
    'pagesRead',
    wordSet(`page.read background.read docs.read docs.page files.read files.markdown files.outline files.chunk gdocs.read
      youtube.transcript video.transcribe clip.transcribe web.archive sheet.read page.feed page.grid`),
  ],
  ['searches', wordSet('web.search docs.find')],
  [
    'filesWritten',
    wordSet('files.write doc.write gdocs.save sheet.create image.markup note.write notes.save'),
  ],
  ['filesMoved', wordSet('files.move files.delete')],
  ['events', wordSet('calendar.create calendar.update calendar.delete')],
  ['codeJobs', wordSet('code.claude code.agents code.build')],
];
const MESSAGING_TOOL = /^(?:gmail|outlook|slack|telegram|discord|x|linkedin)\./;
const SENT = /\b(?:sent|send|posted|replied)\b/i;

function isWork({ tool, ok }: Pick<RunStep, 'tool' | 'ok'>): boolean {
  return ok && !NOT_WORK.some((pattern) => pattern.test(tool));
}

function unitOf({ tool, summary }: CountedStep): keyof WorkUnits {
  const listed = TOOL_UNITS.find(([, tools]) => tools.has(tool));
  if (listed) return listed[0];
  return MESSAGING_TOOL.test(tool) && SENT.test(summary) ? 'messagesSent' : 'actions';
}

export function unitsFromSteps(steps: readonly CountedStep[] = []): WorkUnits {
  const units = emptyUnits();
  for (const step of steps.filter(isWork)) units[unitOf(step)] += 1;
  return units;
}

export function countWords(text: string): number {
  return text.split(/[\s\u200B]+/).filter(hasLetterOrDigit).length;
}
