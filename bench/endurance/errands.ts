// What a day holds beside dictations and runs: a note and its reminder, a meeting that is written up, a question about
// both, and a page that is read aloud. They follow each other, and share the day's faults.
import fs from 'node:fs';
import path from 'node:path';
import { answerOf } from '../../src/shared/basics/failures.ts';
import type { PageBridge } from '../../src/shared/bridge/contract.ts';
import { fillPlaceholders } from '../../src/shared/language/said.ts';
import type { Wrap } from '../../src/shared/meetings/wrap.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { playWrapModel } from '../../test/support/meetings/wrap-model.ts';
import type { PlannedErrand } from './plan.ts';
import type { Program } from './program.ts';
import { audioFor, markOf, PIECE_MS, textOf } from './sentences.ts';

const REMIND_AFTER_MS = 500;
/** What an answer can cite, at the beginning of its block. */
const KEY = /^\[([^\]\s]+)\] /;

/** The model of the Wraps and of Ask. Its answer quotes every source that holds what is asked about. */
export function scriptErrands({ provider }: Pick<Program, 'provider'>): void {
  playWrapModel(provider);
  provider.chat.when(
    ({ system }) => system.includes('You answer one question from the material'),
    ({ user }) => {
      const asked = /What do we know about the (.+)\?/.exec(user)?.[1] ?? '';
      const sources = user.split(/\n(?=\[)/).filter((block) => block.includes(asked));
      const keys = new Set(sources.flatMap((block) => KEY.exec(block)?.[0] ?? []));
      return { json: { answer: `It was settled ${[...keys].join('')}.`, found: keys.size > 0 } };
    },
  );
}

function requireAll(texts: readonly string[], sentences: readonly number[], where: string): void {
  const all = texts.join('\n').toLowerCase();
  const missing = sentences.filter((sentence) => !all.includes(markOf(sentence)));
  if (missing.length > 0) throw new Error(`${where} lacks "${missing.map(markOf).join('", "')}".`);
}

const reminderOf = (subject: number) => `Fetch the ${markOf(subject)}`;

function timesReminded({ host }: Program, subject: number): number {
  const texts = host.notifications.shown.map((notice) => JSON.stringify(notice));
  return texts.filter((text) => text.includes(reminderOf(subject))).length;
}

async function takeNote(program: Program, app: PageBridge, subject: number): Promise<void> {
  await app.notes.add(`The ${markOf(subject)} goes to the harbour.`);
  await app.reminders.add({ text: reminderOf(subject), dueAt: Date.now() + REMIND_AFTER_MS });
  await until('the reminder to be shown', () => timesReminded(program, subject) > 0);
}

/** The recorder's page takes part as in a real meeting, and hands in its last piece when it is told to stop. */
async function holdMeeting({ host }: Program, app: PageBridge, sentences: readonly number[]): Promise<Wrap> {
  await app.meet.dismissWrap();
  await app.meet.startNotes();
  const recorder = await until('the recorder', () => host.windows.named('recorder'));
  const { meet } = host.openPage(recorder);
  const sayPiece = (sentence: number, at: number) => {
    const channel = at % 2 === 0 ? 'mic' : 'system';
    return meet.chunk(audioFor(sentence), 'audio/webm', channel, at * PIECE_MS, PIECE_MS, null);
  };
  meet.onCaptureStop(async () => {
    await sayPiece(sentences.at(-1) ?? 0, sentences.length - 1);
    await meet.captureStopped();
  });
  await meet.captureStarted(true);
  for (const [at, sentence] of sentences.slice(0, -1).entries()) await sayPiece(sentence, at);
  const wrap = await app.meet.stop();
  const { error, status } = await app.meet.view();
  if (!wrap) throw new Error(`The meeting is gone: ${fillPlaceholders(error ?? status)}`);
  // Words may be missing when their recogniser was away for long, but never unsaid.
  if (!error)
    requireAll(
      wrap.segments.map(({ text }) => text),
      sentences,
      'The Wrap',
    );
  return wrap;
}

/** Moments after the note was taken and the meeting ended. */
async function ask(app: PageBridge, subject: number, { segments }: Wrap): Promise<void> {
  const question = `What do we know about the ${markOf(subject)}?`;
  const answer = await until('an answer', async () => {
    const { chat } = await app.meet.askInChat(null, question, crypto.randomUUID(), false);
    return chat?.turns.findLast(({ role }) => role === 'assistant');
  });
  const wasHeard = segments.some(({ text }) => text.toLowerCase().includes(markOf(subject)));
  const cited = new Set(answer.citations.map(({ kind }) => kind));
  if (!cited.has('note')) throw new Error('The answer does not know the note.');
  if (wasHeard && !cited.has('segment')) throw new Error('The answer does not know the meeting.');
}

/** It waits while a dictation is spoken. Whoever listens starts it again where a crash of the window has paused it. */
async function listen(program: Program, app: PageBridge, sentences: readonly number[]): Promise<void> {
  const file = path.join(program.host.app.paths.documents, `page-${sentences[0]}.txt`);
  fs.writeFileSync(file, sentences.map(textOf).join('\n\n'));
  const window = await program.window('main-window');
  window.evaluate = async () => '#/reader';
  const { read } = program.host.openPage(window);
  const heard = new Set<string>();
  let isReading = false;
  let isDone = false;
  const undos = [
    window.on('loaded', () => void read.state()),
    read.onClip(({ page, piece, wav }) => {
      if (wav) heard.add(`${page}/${piece}`);
      void read.finished(page, piece);
    }),
    read.onState((state) => (isReading = state?.reading === true)),
    read.onDone(() => (isDone = true)),
  ];
  try {
    const { pieces } = answerOf(await app.read.open(file));
    await until('the page to be read', async () => {
      if (!isDone && !isReading) await app.read.start();
      return isDone;
    });
    if (heard.size !== pieces) throw new Error(`${heard.size} of ${pieces} pieces were read aloud.`);
  } finally {
    await app.read.close();
    for (const undo of undos) undo();
  }
}

/** Throws when anything is lost or does not end. */
export async function runErrand(program: Program, { number, sentences }: PlannedErrand): Promise<void> {
  console.log(`[endurance] errand ${number}`);
  const [subject = 0] = sentences;
  const app = program.host.openPage(await program.window('main-window'));
  await takeNote(program, app, subject);
  const wrap = await holdMeeting(program, app, sentences);
  await ask(app, subject, wrap);
  await listen(program, app, sentences);
}

/** At the end of the day, all of it is still there, once. */
export async function auditErrands(program: Program, errands: readonly PlannedErrand[]): Promise<void> {
  const app = program.host.openPage(await program.window('main-window'));
  const subjects = errands.flatMap(({ sentences: [subject] }) => subject ?? []);
  const notes = await app.notes.list();
  requireAll(
    notes.map(({ text }) => text),
    subjects,
    'The notebook',
  );
  if (subjects.some((subject) => timesReminded(program, subject) !== 1))
    throw new Error('A reminder was shown twice.');
  const meetings = await app.meet.meetings();
  const chats = await app.meet.askChats('');
  if (meetings.length !== errands.length) throw new Error(`${meetings.length} meetings are left.`);
  if (chats.length < errands.length) throw new Error(`${chats.length} chats are left.`);
}
