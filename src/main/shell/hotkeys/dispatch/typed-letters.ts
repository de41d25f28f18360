// Takes back what a letter key types while it is held to talk.
import { within } from '../../../../shared/basics/time.ts';
import { forgetFieldChanges } from '../../../core/input/before-cursor.ts';
import { inputLibrary } from '../../../core/input/input-library.ts';
import { pressWithLibrary } from '../../../core/input/library-keys.ts';
import { getFieldInfo, getSelectedText } from '../../../core/win32/focus.ts';
import { isContextAvailable } from '../../../core/win32/helper.ts';
import { holdBackKey, pressBackspace } from '../../../core/win32/keys.ts';
import { canUndoLater, hasUndo, patiently, undoNow, undoReplacement } from './undo-replacement.ts';

/** A program that hangs must not keep the microphone open. */
const LONGEST_WAIT_MS = 1500;
/** Nor must it keep the words back for good. */
const LONGEST_DELAY_MS = 4000;
/** For the helper to say what it kept away, once the key is up. */
const COUNT_WAIT_MS = 3000;

interface TakingBack {
  areGone: Promise<unknown>;
  stop: AbortController;
  hasErased?: boolean;
}

/** What was taken back last, or still is. */
let latest: TakingBack = { areGone: Promise.resolve(), stop: new AbortController() };

/** Whoever does something else now has the right of way. Our keys would land in that. */
export function leaveTypedLetters(): void {
  latest.stop.abort();
}

/** Nothing was done since letters were erased, so the program's own Undo would bring them back. */
export function undoBringsLettersBack(): boolean {
  return latest.hasErased === true && !latest.stop.signal.aborted;
}

/** Awaited before anything is typed, which would else be taken back in the place of the letters. */
export async function lettersAreGone(): Promise<void> {
  await within(LONGEST_DELAY_MS, latest.areGone, undefined);
  leaveTypedLetters();
}

async function erase(count: number, { aborted }: AbortSignal): Promise<boolean> {
  if (aborted) return false;
  const isErased = isContextAvailable()
    ? await pressBackspace(count)
    : (await pressWithLibrary('backspace', 'longpress', count)) === 'pressed';
  // The field is as it was, also for whoever asks whether one dictation follows on another.
  if (isErased) forgetFieldChanges(count + 1);
  return isErased;
}

/** Nothing is done where the focus is somewhere that a key could do harm. With "later", all is left for when the key is up. */
async function takeBackFirst(
  count: number,
  since: number | undefined,
  signal: AbortSignal,
): Promise<'undone' | 'erased' | 'later' | false> {
  const overSelection = since !== undefined;
  if (overSelection && !isContextAvailable() && (await canUndoLater(since))) return 'later';
  const field = await (overSelection ? patiently(getFieldInfo, (info) => info?.controlType) : getFieldInfo());
  if (field?.editable === false || field?.isPassword) return false;
  const way = overSelection && field && hasUndo(field) && (await undoReplacement(count, signal));
  return way || ((await erase(count, signal)) && 'erased');
}

/** For want of the helper. Only after our first Backspaces, which would be kept from the program as well. */
async function holdBackWithLibrary(key: string, afterwards: Promise<unknown>) {
  if (isContextAvailable() || !(await afterwards)) return undefined;
  return inputLibrary()?.holdBack?.(key);
}

export interface TypedLetters {
  /** False when there was no field to take them back from. */
  areErased: Promise<boolean>;
  /**
   * Once the key is up. `heard` is how often it was in all. Resolves after a while also when a slow program still has
   * some of the letters.
   */
  finish(heard: number): Promise<void>;
}

/**
 * `typed` letters are there when the hold begins. Those that follow are kept away, or taken back as well. What they
 * replaced is selected again, so that the words take its place, and nothing does when there are none. `since` is when that
 * had been selected, if it was.
 */
export function takeBackLetters(key: string, typed: number, since: number | undefined): TypedLetters {
  const stop = new AbortController();
  const byHelper = holdBackKey(key);
  const takenBack = takeBackFirst(typed, since, stop.signal);
  // Where it fails, all that the key types is taken back at the end.
  const byLibrary = holdBackWithLibrary(key, takenBack).catch(() => undefined);

  async function countKept(): Promise<number | null> {
    const letGo = await byLibrary;
    return letGo ? letGo().catch(() => null) : byHelper;
  }

  async function takeBackRest(heard: number): Promise<void> {
    const [way, keptAway] = await Promise.all([takenBack, within(COUNT_WAIT_MS, countKept(), null)]);
    if (!way) return;
    if (way === 'later') {
      const there = keptAway === null ? typed : heard - keptAway;
      if (await undoNow(stop.signal)) forgetFieldChanges(there + 1);
      else await erase(there, stop.signal);
    }
    // When nobody knows, rather leave a letter too many than take one of the user's own.
    const left = heard - typed - (keptAway ?? heard);
    if (way === 'erased' && left > 0) await erase(left, stop.signal);
    // They were undone with the others, unless they came later and replaced the selection anew.
    if (way === 'undone' && left > 0 && !(await getSelectedText())?.text)
      await undoReplacement(left, stop.signal);
    if (keptAway) forgetFieldChanges(keptAway);
  }

  const areErased = takenBack.then(Boolean);
  const work: TakingBack = { areGone: areErased, stop };
  latest = work;
  void takenBack.then((way) => (work.hasErased = way === 'erased'));
  return {
    areErased,
    async finish(heard) {
      work.areGone = takeBackRest(heard);
      await within(LONGEST_WAIT_MS, work.areGone, undefined);
    },
  };
}
