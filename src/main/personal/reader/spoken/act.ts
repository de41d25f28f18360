// Reading aloud by its key and by voice.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sentenceOf } from '../../../../shared/basics/failures.ts';
import { joined, said, type Sayable } from '../../../../shared/language/said.ts';
import { keepsPlace, type ReaderState, SELECTION_ID } from '../../../../shared/reader/reader.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { openDorvanePage } from '../../../core/windows/main-window.ts';
import type { SpokenBranch } from '../../../dictation/branches/spoken-dictation.ts';
import { passesGate } from '../../../dictation/session/gate.ts';
import { barStatus } from '../../../dictation/session/surroundings.ts';
import { captureSelection } from '../../../shell/delivery/selection.ts';
import { sendToPill } from '../../../shell/panels/bar/bar-window.ts';
import { lastRead } from '../library/library.ts';
import { openSelectionForReading, resumeLast } from '../session/open.ts';
import { READER_ROUTE } from '../session/present.ts';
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
import { matchReadControl, matchReadTrigger, type ReadControl, type ReadTrigger } from './match.ts';

const log = logger('read');

/** Fewer may be selected by chance, when there is a book to carry on with. */
const LEAST_SELECTION_CHARS = 40;

/** The selection that the key opened last. */
let openedSelection = '';

const NOTHING_OPEN = said('Nothing open — pick something to read');

const showPage = () => openDorvanePage(READER_ROUTE);
const pageOf = ({ at, pages }: ReaderState) => ({ n: at.page + 1, total: pages });

function placeIn(state: ReaderState): Sayable {
  return said('{title} — page {n} of {total}', { title: state.title, ...pageOf(state) });
}

async function orNotice(failure: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    log.error(`${failure}: ${errorMessage(error)}`);
    sendToPill('transcript:notice', sentenceOf(error) || said('could not start reading'));
  }
}

/** What is selected now, when it is to be read in place of what is `open` or was read last. */
async function newSelection(open: ReaderState | null): Promise<string | null> {
  // A book keeps its turn until it is closed. An earlier selection has had its turn.
  if (open && open.id !== SELECTION_ID) return null;
  const selection = (await captureSelection()).trim();
  if (open && selection === openedSelection) return null;
  const isBookWaiting = !open && lastRead() !== null;
  return selection.length >= (isBookWaiting ? LEAST_SELECTION_CHARS : 1) ? selection : null;
}

async function pressKey(): Promise<void> {
  if (readerState()?.reading) {
    pause();
    return barStatus(said('Paused'), 'done');
  }
  const state = readerState();
  const selection = await newSelection(state);
  if (selection) {
    await openSelectionForReading(selection);
    openedSelection = selection;
    await startIfAsked('hotkey');
    return;
  }
  if (state) {
    await start('hotkey');
    return barStatus(said('Reading — page {n} of {total}', pageOf(state)), 'done');
  }
  const last = lastRead();
  if (!last) {
    barStatus(NOTHING_OPEN, 'done');
    return showPage();
  }
  barStatus(said('Carrying on with {title}…', { title: last.title }), 'working');
  const resumed = await resumeLast('hotkey');
  if (resumed) barStatus(placeIn(resumed), 'done');
}

export function readAloudFromHotkey(): void {
  void orNotice('the shortcut failed', pressKey);
}

const CONTROLS: Record<Exclude<ReadControl['kind'], 'page' | 'speed'>, () => Sayable> = {
  pause: () => (pause(), said('Paused')),
  resume: () => (void start(), said('Reading')),
  stop() {
    const state = readerState();
    close();
    return state && keepsPlace(state, isIncognito()) ? said('Stopped — the place is saved') : said('Stopped');
  },
  faster: () => `${nudgeSpeed(1)}×`,
  slower: () => `${nudgeSpeed(-1)}×`,
  again: () => (again(), ''),
};

function turnTo(delta: number): Sayable {
  turnPage(delta);
  const state = readerState();
  return state ? said('Page {n} of {total}', pageOf(state)) : '';
}

function applyReadControl(control: ReadControl): void {
  const done =
    control.kind === 'page'
      ? turnTo(control.delta)
      : control.kind === 'speed'
        ? `${setSpeed(control.rate)}×`
        : CONTROLS[control.kind]();
  if (done) barStatus(done, 'done');
}

async function startFromSpeech({ kind }: ReadTrigger): Promise<void> {
  if (!passesGate()) return;
  const askedBy = `voice_${kind}`;
  if (kind === 'start' && readerIsOpen()) {
    await start(askedBy);
  } else if (kind === 'resume' || lastRead()) {
    const state = await resumeLast(askedBy);
    if (state) barStatus(joined([placeIn(state), !state.reading && said('press play')], ' · '), 'done');
  } else {
    barStatus(NOTHING_OPEN, 'done');
  }
  showPage();
}

export const readerControlBranch: SpokenBranch = (dictation) => {
  const control = readerState()?.reading ? matchReadControl(dictation.text) : null;
  if (!control) return undefined;
  log.info(`heard a reader control: ${control.kind}`);
  dictation.showFinal('');
  applyReadControl(control);
  return {};
};

export const readAloudBranch: SpokenBranch = async (dictation) => {
  const context = { readerOpen: readerIsOpen(), hasLastBook: lastRead() !== null };
  const trigger = matchReadTrigger(dictation.text, context);
  if (!trigger) return undefined;
  const begin = () => orNotice('could not start from speech', () => startFromSpeech(trigger));
  if (trigger.before) {
    log.info(`heard a request to read, after ${trigger.before.length} characters to type`);
    dictation.continueWith(trigger.before);
    void begin();
    return undefined;
  }
  await dictation.releaseMedia();
  const entry = dictation.storeEntry(
    { rawText: dictation.text, correctedText: '', intent: 'action', intentReason: 'read aloud' },
    'save the request to read',
  );
  dictation.showFinal('');
  void begin();
  return { entry };
};
