// Counts the work that a run does for the person, and the files that it produces, from its steps.
import { countWords, emptyUnits, type WorkUnits } from '../../../shared/agent/time-saved/work-units.ts';
import { sum } from '../../../shared/basics/numbers.ts';
import { asList, asRecord, asString, asTrimmed, type UnknownRecord } from '../../../shared/basics/records.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';

const MAX_FINISHED = 40;
const MAX_WORDS_PER_READ = 20_000;
const CELLS_PER_ROW = 5;
const SEARCHED_CHARS = 4000;
const MAX_PATHS = 3;

const WRITING_TOOLS =
  wordSet(`doc.write outlook.mail files.write gdocs.save google.docs notion.pages obsidian.notes note.write notes.save
  folders.save text.type page.type screen.fill background.fill page.form gmail.messages slack.messages telegram.me discord.messages
  linkedin.posts x.posts trello.cards asana.tasks todoist.tasks linear.issues jira.issues github.issues clickup.tasks
  hubspot.crm`);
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
const READING_TOOLS =
  wordSet(`page.read background.read docs.read docs.page files.read folders.read gdocs.read youtube.transcript
  video.transcribe clip.transcribe web.archive`);
const SENDING_ACTIONS = new Map([
  ['gmail.messages', ['send', 'reply']],
  ['outlook.mail', ['send', 'reply']],
  ['slack.messages', ['send']],
  ['telegram.me', ['send']],
  ['discord.messages', ['post']],
  ['linkedin.posts', ['post', 'create', '']],
  ['x.posts', ['post', 'create', '']],
]);
const PATH_ARGUMENT = new Map([
  ['doc.write', 'path'],
  ['files.write', 'path'],
  ['sheet.create', 'path'],
  ['sheet.edit', 'path'],
  ['image.markup', 'out'],
]);
const ANSWERS_WITH_ITS_FILE = wordSet(
  'image.markup video.make video.edit video.restyle video.export footage.edit footage.shorts footage.export screen.record doc.write sheet.create folders.save',
);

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

const live = new Map<string, RunWork & { pending: Map<number, PendingStep> }>();
/** Oldest first. */
const finished = new Map<string, RunWork>();

function messagesIn(tool: string, args: UnknownRecord): number {
  if (!SENDING_ACTIONS.get(tool)?.includes(asString(args.action).toLowerCase())) return 0;
  return tool === 'gmail.messages' ? 1 : Math.max(1, asList(args.to).length);
}

function rowsIn(tool: string, args: UnknownRecord): number {
  if (Array.isArray(args.rows)) return args.rows.length;
  if (tool === 'sheet.create')
    return sum(asList(args.sheets).map((sheet) => asList(asRecord(sheet).rows).length));
  if (tool === 'sheet.edit') {
    const cells = Array.isArray(args.cells) ? args.cells : Object.keys(asRecord(args.cells));
    return Math.ceil(cells.length / CELLS_PER_ROW);
  }
  return tool === 'airtable.records' ? asList(args.records).length : 0;
}

function pathsInAnswer(text: string): string[] {
  const paths = text.slice(0, SEARCHED_CHARS).match(OUTPUT_PATH) ?? [];
  return [...new Set(paths)].slice(0, MAX_PATHS);
}

export function noteStepStart(runId: string, n: number, tool: string, given: unknown): void {
  if (!runId || !tool) return;
  const args = asRecord(given);
  const pathKey = PATH_ARGUMENT.get(tool);
  const tally = live.get(runId) ?? { units: emptyUnits(), outputs: [], pending: new Map() };
  live.set(runId, tally);
  tally.pending.set(n, {
    tool,
    words: WRITING_TOOLS.has(tool) ? sum(TEXT_ARGUMENTS.map((key) => countWords(asString(args[key])))) : 0,
    messages: messagesIn(tool, args),
    rows: rowsIn(tool, args),
    path: pathKey ? asTrimmed(args[pathKey]) : '',
  });
}

export function noteStepEnd(runId: string, n: number, tool: string, ok: boolean, text = ''): void {
  const tally = live.get(runId);
  const step = tally?.pending.get(n);
  tally?.pending.delete(n);
  if (!tally || !ok) return;
  const { units } = tally;
  if (READING_TOOLS.has(tool)) units.wordsRead += Math.min(MAX_WORDS_PER_READ, countWords(text));
  if (step?.tool !== tool) return;
  units.wordsWritten += step.words;
  units.messagesSent += step.messages;
  units.rows += step.rows;
  const answered = ANSWERS_WITH_ITS_FILE.has(tool) ? pathsInAnswer(text) : [];
  tally.outputs = [...new Set([...tally.outputs, ...(step.path ? [step.path] : answered)])];
}

/** Ends the run's tally. */
export function takeWork(runId: string): RunWork {
  const { units = emptyUnits(), outputs = [] } = live.get(runId) ?? {};
  live.delete(runId);
  finished.delete(runId);
  finished.set(runId, { units, outputs });
  for (const oldest of [...finished.keys()].slice(0, -MAX_FINISHED)) finished.delete(oldest);
  return { units, outputs };
}

export function outputsOf(runId: string): string[] {
  return [...((finished.get(runId) ?? live.get(runId))?.outputs ?? [])];
}

/** @public Nothing calls it yet */
export function resetWork(): void {
  live.clear();
  finished.clear();
}
