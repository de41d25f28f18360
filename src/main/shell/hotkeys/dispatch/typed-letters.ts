// Takes back what a letter key types while it is held to talk.
import { within } from '../../../../shared/basics/time.ts';
import { forgetFieldChanges } from '../../../core/input/field-changes.ts';
import { pressWithLibrary } from '../../../core/input/library-keys.ts';
import { getFieldInfo } from '../../../core/win32/focus.ts';
import { isContextAvailable } from '../../../core/win32/helper.ts';
import { holdBackKey, pressBackspace } from '../../../core/win32/keys.ts';

/** A program that hangs must not keep the microphone open. */
const LONGEST_WAIT_MS = 1500;

async function erase(count: number): Promise<boolean> {
  const isErased = isContextAvailable()
    ? await pressBackspace(count)
    : (await pressWithLibrary('backspace', 'longpress', count)) === 'pressed';
  // The field is as it was, also for whoever asks whether one dictation follows on another.
  if (isErased) forgetFieldChanges(count + 1);
  return isErased;
}

/** False when the focus is somewhere that a Backspace could do harm. */
async function eraseFirst(count: number): Promise<boolean> {
  const field = await getFieldInfo();
  return field?.editable !== false && !field?.isPassword && erase(count);
}

export interface TypedLetters {
  /** False when there was no field to take them back from. */
  areErased: Promise<boolean>;
  /** Once the key is up. `heard` is how often it was in all. */
  finish(heard: number): Promise<void>;
}

/** `typed` letters are there when the hold begins. Those that follow are kept away, or taken back as well. */
export function takeBackLetters(key: string, typed: number): TypedLetters {
  const held = holdBackKey(key);
  const areErased = eraseFirst(typed);
  return {
    areErased,
    async finish(heard) {
      const [isErased, keptAway] = await within(LONGEST_WAIT_MS, Promise.all([areErased, held]), []);
      if (!isErased) return;
      // When nobody knows, rather leave a letter too many than take one of the user's own.
      const left = heard - typed - (keptAway ?? heard);
      if (left > 0) await erase(left);
      if (keptAway) forgetFieldChanges(keptAway);
    },
  };
}
