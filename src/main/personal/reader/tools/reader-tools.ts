// The agent reads something aloud, and steers the reading.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asString, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { ReaderState } from '../../../../shared/reader/reader.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext, type ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { canRead, openForReading, openSelectionForReading, resumeLast } from '../session/open.ts';
import {
  again,
  close,
  nudgeSpeed,
  pause,
  readerIsOpen,
  readerState,
  setSpeed,
  start,
  startIfAsked,
  turnPage,
} from '../session/session.ts';
import { openPageText } from './page-text.ts';

const COMMANDS = 'pause, resume, stop, again, faster, slower, speed, forward or back';

function stateSentence(lead: string): string {
  const state = readerState();
  if (!state) return `${lead} Nothing is open now.`;
  const { title, at, pages, speed } = state;
  return `${lead} "${title}" — page ${at.page + 1} of ${pages}${speed === 1 ? '' : ` at ${speed}×`}.`;
}

/** Opens what was asked for. True when that was the last book, which also starts by itself. */
async function openSource(args: UnknownRecord, { signal }: ToolContext): Promise<boolean> {
  const [text, title, file] = [asTrimmed(args.text), asTrimmed(args.title), asTrimmed(args.file)];
  const source = asTrimmed(args.source).toLowerCase();
  const isFree = !source && !readerIsOpen();
  if (text) {
    await openSelectionForReading(text, title || 'What you asked me to read');
  } else if (file) {
    if (!canRead(file)) {
      throw new Error(
        `${file} is not a kind of file that can be read aloud. It handles pdf, epub, docx, rtf, html, txt and md.`,
      );
    }
    await openForReading(resolvePath(file));
  } else if (source === 'page' || (isFree && isBrowserConnected())) {
    const page = await openPageText(signal);
    await openSelectionForReading(page.text, title || page.title);
  } else if (source === 'shelf' || !readerIsOpen()) {
    await resumeLast('agent');
    return true;
  }
  return false;
}

async function readAloud(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  try {
    const hasResumed = await openSource(args, context);
    if (hasResumed)
      return succeeded(stateSentence(readerState()?.reading ? 'Reading —' : 'Open and ready —'));
    return (await startIfAsked('agent'))
      ? succeeded(stateSentence('Reading —'))
      : succeeded(`${stateSentence('Open and ready —')} Press play, or say "read it", to start.`);
  } catch (error) {
    return failed(errorMessage(error));
  }
}

function turn(delta: 1 | -1): string {
  turnPage(delta);
  return stateSentence(delta > 0 ? 'Turned forward —' : 'Turned back —');
}

async function resume(): Promise<string> {
  await start('agent');
  return stateSentence('Reading —');
}

function closeBook({ title }: ReaderState): string {
  close();
  return `Stopped reading "${title}". The place is saved.`;
}

const forward = () => turn(1);
const back = () => turn(-1);

/** By the letters of the command. */
const CONTROLS = new Map<string, (state: ReaderState) => string | Promise<string>>([
  ['pause', () => (pause(), stateSentence('Paused —'))],
  ...['resume', 'start', 'continue'].map((name) => [name, resume] as const),
  ...['stop', 'close'].map((name) => [name, closeBook] as const),
  ...['again', 'repeat'].map((name) => [name, () => (again(), 'Saying that sentence again.')] as const),
  ['faster', () => `${nudgeSpeed(1)}×.`],
  ['slower', () => `${nudgeSpeed(-1)}×.`],
  ...['forward', 'next', 'nextpage', 'pageforward'].map((name) => [name, forward] as const),
  ...['back', 'previous', 'previouspage', 'pageback'].map((name) => [name, back] as const),
]);

async function controlReading(args: UnknownRecord): Promise<ToolResult> {
  const command = asString(args.do)
    .toLowerCase()
    .replaceAll(/[^a-z]/g, '');
  const state = readerState();
  if (!command) {
    if (!state) return succeeded('Nothing is being read.');
    return succeeded(stateSentence(state.reading ? 'Reading —' : 'Open and paused —'));
  }
  if (!state) return failed('nothing is being read. Start one with read.aloud first.');
  if (command === 'speed') {
    const speed = Number(args.speed ?? Number.NaN);
    if (!Number.isFinite(speed)) return failed('give a number, e.g. { "do": "speed", "speed": 1.5 }');
    return succeeded(`${setSpeed(speed)}×.`);
  }
  const carryOut = CONTROLS.get(command);
  if (carryOut) return succeeded(await carryOut(state));
  return failed(`"${asString(args.do)}" is not something a reading can be asked. It takes ${COMMANDS}.`);
}

const COMMON = {
  ...KEEPS_TO_ITSELF,
  actionClass: 'read',
  verifier: unverified('only the person can hear it'),
  lane: 'no-screen-in-background',
} as const;

export const READER_TOOLS: readonly Tool[] = [
  {
    ...COMMON,
    name: 'read.aloud',
    summary: serverPrompt('tool.read.aloud', 1),
    args: String.raw`{ "source": "page" } or { "file": "C:\\Users\\me\\Documents\\report.pdf" } or { "text": "…", "title": "The bit you asked about" }`,
    step: 'read aloud',
    paths: ['file'],
    // A scan is recognised before it opens.
    timeoutMs: null,
    run: readAloud,
  },
  {
    ...COMMON,
    name: 'read.control',
    summary: serverPrompt('tool.read.control', 1),
    args: '{ "do": "pause" | "resume" | "stop" | "again" | "faster" | "slower" | "forward" | "back" } or { "do": "speed", "speed": 1.5 }',
    step: 'steer the reading',
    paths: 'none',
    run: controlReading,
  },
];
