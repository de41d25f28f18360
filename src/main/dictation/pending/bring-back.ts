// Gets recovered words to the user: a note among the notes, and others typed where they were spoken when that is still
// safe, else on the clipboard.
import { platform } from '../../../platform/current.ts';
import { sum } from '../../../shared/basics/numbers.ts';
import { MINUTE_MS, sleep } from '../../../shared/basics/time.ts';
import { ARABIC_CHARACTER } from '../../../shared/language/arabic.ts';
import { fillPlaceholders, said, type Said, type Sayable } from '../../../shared/language/said.ts';
import { dictationInFlight } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { isSameText } from '../../shell/delivery/clipboard-snapshot.ts';
import { copyBetweenPastes } from '../../shell/delivery/clipboard-turns.ts';
import { typeRecovered, type RecoveryAddress } from '../../shell/delivery/type-back.ts';
import { liveness } from '../../shell/hotkeys/hook/liveness.ts';
import type { NoteKind } from '../../shell/hotkeys/slots.ts';
import { dictationSettings } from '../../speech/transcription/language/language-pin.ts';
import { formatNote } from '../branches/format-note.ts';
import { noteAmongNotes, noteTypedBack } from './history-note.ts';
import { recoveryLanded } from '../session/failure-notice.ts';
import { rememberLastTranscript } from '../session/last-transcript.ts';
import { barStatus } from '../session/surroundings.ts';
import { lateNote } from '../slots.ts';

const log = logger('offline');
const recoveryLog = logger('recovery');

const LOGGED_NOTICE_CHARS = 120;
const DICTATION_CHECK_MS = 200;

export interface RecoveredDictation {
  id: string;
  text: string;
  words: number;
  savedAt: number;
  noteKind?: NoteKind;
}

/** By job id. In memory only: after a restart a window handle may be another window's. */
export const returnAddresses = new Map<string, RecoveryAddress>();

export function timeAgo(savedAt: number, now = Date.now()): Said {
  const minutes = Math.round((now - savedAt) / MINUTE_MS);
  if (minutes < 1) return said('a moment ago');
  if (minutes < 60) return minutes === 1 ? said('a minute ago') : said('{n} minutes ago', { n: minutes });
  const hours = Math.round(minutes / 60);
  return hours === 1 ? said('an hour ago') : said('{n} hours ago', { n: hours });
}

function wordsIn(count: number): Said {
  return count === 1 ? said('1 word') : said('{n} words', { n: count });
}

function tellUser(sentence: Sayable): void {
  recoveryLanded();
  const text = fillPlaceholders(sentence);
  recoveryLog.info(`recovered a dictation, on the clipboard: ${text.slice(0, LOGGED_NOTICE_CHARS)}`);
  barStatus(sentence, 'done');
}

async function saveNote({ id, text, savedAt: at, noteKind: kind }: RecoveredDictation): Promise<boolean> {
  if (!kind) return false;
  const format = (words: string) => formatNote(words, dictationSettings(), readData().dictionary, {});
  const label = await lateNote.current?.({ kind, text, at, format }).catch((error: unknown) => {
    log.warn('could not save the recovered note — copying it instead:', error);
  });
  if (!label) return false;
  noteAmongNotes(id);
  tellUser(
    ARABIC_CHARACTER.test(label)
      ? label
      : said('{label} — from what you said {ago}.', { label, ago: timeAgo(at) }),
  );
  return true;
}

async function typeBack({ id, text, words }: RecoveredDictation): Promise<boolean> {
  const address = returnAddresses.get(id);
  returnAddresses.delete(id);
  try {
    if (!address || !(await typeRecovered(text, address))) return false;
  } catch (error) {
    log.warn('could not type the recovered dictation back — copying it instead:', error);
    return false;
  }
  rememberLastTranscript(text);
  noteTypedBack(id);
  log.info(`recovered job ${id} typed back where it was spoken — ${words} words`);
  tellUser(said('Your dictation came back — {words}, typed where you left off.', { words: wordsIn(words) }));
  return true;
}

/** What was copied last, and when. */
let copied: { dictations: readonly RecoveredDictation[]; at: number } = { dictations: [], at: 0 };

const textOf = (dictations: readonly RecoveredDictation[]) => dictations.map(({ text }) => text).join('\n\n');

/** Those that still lie on the clipboard and wait to be pasted. The next would take their place. */
async function stillToPaste(): Promise<readonly RecoveredDictation[]> {
  const { dictations, at } = copied;
  if (dictations.length === 0 || liveness.lastPasteAt > at) return [];
  const held = await platform()
    .clipboard.readText()
    .catch(() => '');
  return isSameText(held, textOf(dictations)) ? dictations : [];
}

async function copy(recovered: readonly RecoveredDictation[]): Promise<void> {
  if (recovered.length === 0) return;
  await copyBetweenPastes(async () => {
    const together = [...(await stillToPaste()), ...recovered];
    copied = {
      dictations: together.sort((first, second) => first.savedAt - second.savedAt),
      at: Date.now(),
    };
    return textOf(copied.dictations);
  });
  const { dictations } = copied;
  const total = sum(dictations.map(({ words }) => words));
  const ago = timeAgo(dictations[0]?.savedAt ?? Date.now());
  log.info(`recovered ${dictations.length} dictation(s) — ${total} words, on the clipboard`);
  // Without a display, no other program sees the clipboard.
  if (!capabilityOn('shortcuts'))
    return tellUser(said('Written down now: {words}. You find them on Home.', { words: wordsIn(total) }));
  tellUser(
    dictations.length === 1
      ? said('Recovered what you said {ago}, and copied it. Paste it where you want it.', { ago })
      : said('Recovered {count} dictations, and copied them. Paste them where you want them.', {
          count: dictations.length,
        }),
  );
}

/** The words of a dictation under way would take their place on the clipboard. */
async function noDictationIsUnderWay(): Promise<void> {
  while (dictationInFlight()) await sleep(DICTATION_CHECK_MS);
}

/** `recovered` is oldest first. */
export async function bringBack(recovered: readonly RecoveredDictation[]): Promise<void> {
  if (recovered.length > 0) await noDictationIsUnderWay();
  const toCopy: RecoveredDictation[] = [];
  for (const dictation of recovered) {
    if (!(await saveNote(dictation)) && !(await typeBack(dictation))) toCopy.push(dictation);
  }
  await copy(toCopy);
}
