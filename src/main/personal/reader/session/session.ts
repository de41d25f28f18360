// The one document that is open for reading. The page in the main window plays each clip, and reports when it has ended.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { localDayKey } from '../../../../shared/basics/time.ts';
import {
  type LibraryBook,
  type PageContent,
  readerSpeeds,
  type ReaderState,
  type ReadingPosition,
} from '../../../../shared/reader/reader.ts';
import { speechRateOf } from '../../../../shared/agent/listening.ts';
import { SaidError, sentenceOf } from '../../../../shared/basics/failures.ts';
import { said } from '../../../../shared/language/said.ts';
import { DEFAULT_VOICE } from '../../../../shared/speech/voices.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { mainWindow, toMainWindow } from '../../../core/windows/main-window.ts';
import { overruleQuiet } from '../../../speech/quiet/own-sound.ts';
import { readerClip } from '../../../speech/synthesis/speaking/clips.ts';
import type { VoiceClip } from '../../../speech/synthesis/worker/protocol.ts';
import { flushLibrary, getBook, saveProgress } from '../library/library.ts';
import { clampPosition, firstPosition, nextPosition, totalPieces } from '../pages/reading-pages.ts';
import { cancelOcr, ocrPending } from '../pages/scanned-pages.ts';
import { whenReaderReady } from './present.ts';

const log = logger('read');

/** Of a piece of punctuation or drawings, which is then passed over. */
const NOTHING_TO_SAY = 'nothing to say';
const SPEED_TOLERANCE = 0.01;

interface Session {
  book: LibraryBook;
  pages: PageContent[];
  at: ReadingPosition;
  /** Its place is never stored. */
  isEphemeral: boolean;
  reading: boolean;
  /** It is being read, but makes way for a voice at the moment. */
  isHeld: boolean;
  voice: string;
  speed: number;
  /** The clip of the piece that comes next. */
  ahead: { at: ReadingPosition; clip: Promise<VoiceClip> } | undefined;
  /** Raised by whatever makes clips on their way obsolete. */
  era: number;
  /** Reading has reached the last recognised page, and waits for more. */
  isAwaitingPages: boolean;
  /** How it was last asked for, as a word for the usage report. */
  askedBy: string;
  /** The day on which it last counted as a use. */
  countedOn: string;
}

let session: Session | undefined;
let stopWatchingWindow: Unsubscribe | undefined;

const isSame = (one: ReadingPosition | undefined, other: ReadingPosition) =>
  one?.page === other.page && one.piece === other.piece;

export function readerState(): ReaderState | null {
  if (!session) return null;
  const { book, pages, at, reading, speed } = session;
  const { id, title, kind } = book;
  return { id, title, kind, pages: pages.length, pieces: totalPieces(pages), at, reading, speed };
}

export function readerIsOpen(): boolean {
  return session !== undefined;
}

export function pageContent(index: number): PageContent | null {
  return session?.pages[index] ?? null;
}

function pushState(): void {
  toMainWindow('read:state', readerState());
}

function moveTo(open: Session, at: ReadingPosition): void {
  open.at = at;
  if (!open.isEphemeral) saveProgress(open.book.id, at);
  toMainWindow('read:at', at);
}

function clipAt(open: Session, { page, piece }: ReadingPosition): Promise<VoiceClip> | undefined {
  const words = open.pages[page]?.pieces[piece];
  if (!words) return undefined;
  const { era, voice } = open;
  const isWanted = () => session === open && open.era === era;
  // Always at normal speed: the page plays it faster or slower.
  const clip = readerClip(words.spoken ?? words.text, voice, 1, isWanted);
  clip.catch(() => {});
  return clip;
}

function finishBook(open: Session): void {
  open.reading = false;
  open.ahead = undefined;
  open.isAwaitingPages = false;
  flushLibrary();
  pushState();
  toMainWindow('read:done', open.book.id);
}

/** The piece at the position has been heard. */
function goOn(open: Session): void {
  const next = nextPosition(open.pages, open.at);
  if (!next && !open.isEphemeral && ocrPending(open.book.path)) {
    open.isAwaitingPages = true;
    return;
  }
  open.isAwaitingPages = false;
  if (!next) return finishBook(open);
  moveTo(open, next);
  void sendPiece(open);
}

/** Once a day for each text, and only when something of it is heard. */
function countReading(open: Session): void {
  const today = localDayKey(new Date());
  if (open.countedOn === today) return;
  open.countedOn = today;
  noteUse('read_aloud', open.askedBy);
}

async function sendPiece(open: Session): Promise<void> {
  if (!open.reading || open.isHeld) return;
  const { at, era, ahead } = open;
  const isCurrent = () => session === open && open.era === era && open.reading && isSame(open.at, at);
  const clip = isSame(ahead?.at, at) ? ahead?.clip.catch(() => clipAt(open, at)) : clipAt(open, at);
  open.ahead = undefined;
  if (!clip) return finishBook(open);
  try {
    const made = await clip;
    if (!made || !isCurrent()) return;
    const next = nextPosition(open.pages, at);
    toMainWindow('read:clip', { ...at, wav: made.wav, last: !next });
    countReading(open);
    const nextClip = next && clipAt(open, next);
    if (nextClip) open.ahead = { at: next, clip: nextClip };
  } catch (error) {
    if (!isCurrent()) return;
    const message = errorMessage(error);
    if (message.startsWith(NOTHING_TO_SAY)) return goOn(open);
    log.warn(`could not synthesise: ${message}`);
    toMainWindow('read:error', { message: sentenceOf(error) });
    pause();
  }
}

/** Drops what is playing and what is on its way. */
function silence(open: Session): void {
  open.era++;
  open.ahead = undefined;
  open.isAwaitingPages = false;
  toMainWindow('read:playback', { type: 'stop' });
}

function stop(): void {
  if (!session) return;
  if (!session.isEphemeral) saveProgress(session.book.id, session.at);
  flushLibrary();
  session.reading = session.isHeld = false;
  silence(session);
}

export function close(): void {
  stop();
  cancelOcr();
  session = undefined;
  pushState();
}

/** Ends what was open, and shows this at `at`, or at its beginning. */
export function openSession(
  book: LibraryBook,
  pages: PageContent[],
  { at, isEphemeral }: { at: ReadingPosition | null; isEphemeral: boolean },
): ReaderState | null {
  const start = (at && clampPosition(pages, at)) ?? firstPosition(pages);
  if (!start) return null;
  stop();
  const { readVoice, readSpeed } = getSettings();
  session = {
    book,
    pages,
    at: start,
    isEphemeral,
    reading: false,
    isHeld: false,
    voice: readVoice.trim() || DEFAULT_VOICE,
    speed: speechRateOf(readSpeed),
    ahead: undefined,
    era: 0,
    isAwaitingPages: false,
    askedBy: '',
    countedOn: '',
  };
  pushState();
  return readerState();
}

export async function start(askedBy = 'page'): Promise<void> {
  if (!session) throw new SaidError(said('There is no book open.'));
  const open = session;
  open.askedBy = askedBy;
  overruleQuiet();
  if (open.isHeld) return holdReading(false);
  if (open.reading) return toMainWindow('read:playback', { type: 'resume' });
  try {
    await whenReaderReady();
  } catch (error) {
    log.warn(`could not open the reader window before starting: ${errorMessage(error)}`);
  }
  if (session !== open || open.reading) return;
  // Nothing can be heard any more once the window is gone.
  stopWatchingWindow?.();
  stopWatchingWindow = mainWindow()?.on('closed', pause);
  open.reading = true;
  pushState();
  void sendPiece(open);
}

export function pause(): void {
  if (!session) return;
  session.reading = session.isHeld = false;
  session.ahead = undefined;
  session.era++;
  toMainWindow('read:playback', { type: 'pause' });
  pushState();
  flushLibrary();
}

/** Makes way for whoever speaks, and afterwards says the sentence again that was cut off. */
export function holdReading(isHeld: boolean): void {
  if (!session?.reading || session.isHeld === isHeld) return;
  session.isHeld = isHeld;
  session.era++;
  if (isHeld) toMainWindow('read:playback', { type: 'pause' });
  else void sendPiece(session);
}

/** The page's report. One that comes late changes nothing. */
export function finished(at: ReadingPosition): void {
  if (session?.reading && !session.isHeld && isSame(session.at, at)) goOn(session);
}

export function seek(wanted: ReadingPosition): void {
  const at = session && clampPosition(session.pages, wanted);
  if (!session || !at) return;
  silence(session);
  moveTo(session, at);
  void sendPiece(session);
}

export function turnPage(delta: number): void {
  if (session) seek({ page: clamp(session.at.page + delta, 0, session.pages.length - 1), piece: 0 });
}

/** Says one piece without going on. */
async function sayOnce(open: Session): Promise<void> {
  const { at, era } = open;
  const isCurrent = () => session === open && open.era === era;
  try {
    const clip = await clipAt(open, at);
    if (clip && isCurrent()) toMainWindow('read:clip', { ...at, wav: clip.wav });
  } catch (error) {
    if (!isCurrent()) return;
    log.warn(`could not synthesise one sentence: ${errorMessage(error)}`);
    toMainWindow('read:error', { message: sentenceOf(error) });
  }
}

export function again(): void {
  if (!session) return;
  silence(session);
  toMainWindow('read:at', session.at);
  void (session.reading ? sendPiece(session) : sayOnce(session));
}

export function setSpeed(value: unknown): number {
  if (!session) return 1;
  const speed = speechRateOf(value);
  session.speed = speed;
  toMainWindow('read:playback', { type: 'rate', value: speed });
  pushState();
  try {
    setSettings({ readSpeed: speed });
  } catch (error) {
    log.warn(`could not save the reading speed: ${errorMessage(error)}`);
  }
  return speed;
}

/** One step faster or slower. At either end, the speed stays as it is. */
export function nudgeSpeed(direction: 1 | -1): number {
  if (!session) return 1;
  const { speed } = session;
  const found = readerSpeeds.findIndex((step) => step >= speed - SPEED_TOLERANCE);
  const index = (found < 0 ? readerSpeeds.length : found) + direction;
  const next = readerSpeeds[clamp(index, 0, readerSpeeds.length - 1)] ?? speed;
  return (next - speed) * direction > 0 ? setSpeed(next) : speed;
}

export function setVoice(voice: string): void {
  if (!session) return;
  session.voice = voice;
  session.ahead = undefined;
}

/** True when reading has started, which the user may not want. */
export async function startIfAsked(askedBy?: string): Promise<boolean> {
  if (!session) return false;
  if (getSettings().readOnOpen) {
    await start(askedBy);
    return true;
  }
  await whenReaderReady();
  pushState();
  if (session) toMainWindow('read:at', session.at);
  return false;
}

/** Pages of a scan that were recognised while it was being read. */
export function placePages(file: string, pages: readonly PageContent[]): void {
  if (!session || session.book.path !== file) return;
  for (const page of pages) if (page.index < session.pages.length) session.pages[page.index] = page;
  pushState();
  if (session.isAwaitingPages && session.reading && nextPosition(session.pages, session.at)) goOn(session);
}

/** No more pages will come. */
export function endOfPages(file: string): void {
  if (session?.book.path === file && session.isAwaitingPages && session.reading) goOn(session);
}

/** After a rename. */
export function refreshBook(): void {
  if (!session) return;
  session.book = getBook(session.book.id) ?? session.book;
  pushState();
}

export function shutdownReading(): void {
  if (session && !session.isEphemeral) saveProgress(session.book.id, session.at);
  if (session) session.reading = false;
  cancelOcr();
  flushLibrary();
}
