// The few keystrokes of our own that are pressed through the input library where the Windows helper is not at hand.
import { orElse } from '../../../shared/basics/attempt.ts';
import { logger } from '../log/logger.ts';
import { runningOs } from '../machine/os.ts';
import { whileInjecting } from './echo-gate.ts';
import { inputLibrary, type InputLibrary, type KeyEdge } from './input-library.ts';

/** The last is the key, and the others are modifiers. */
export function toggleKeys(library: InputLibrary, keys: readonly string[], edge: KeyEdge): void {
  library.keyToggle(keys.at(-1) ?? '', edge, keys.slice(0, -1));
}

export function pressKeys(library: InputLibrary, keys: readonly string[]): void {
  try {
    toggleKeys(library, keys, 'down');
  } finally {
    toggleKeys(library, keys, 'up');
  }
}

/** The four modifiers that are let go. */
const MODIFIERS = ['shift', 'right_shift', 'alt', 'right_alt'];

/** `paste-selected` is the paste of terminals. */
type Stroke = 'paste' | 'paste-selected' | 'copy' | 'enter' | 'backspace';

function keysOf(stroke: Stroke): string[] {
  if (stroke === 'enter') return ['return'];
  if (stroke === 'backspace') return ['backspace'];
  if (stroke === 'paste-selected') return ['shift', 'insert'];
  // On Windows the library finds a letter by what the keyboard types, and an Arabic one types no "v".
  if (runningOs() === 'win32') return [stroke === 'paste' ? 'shift' : 'control', 'insert'];
  return [runningOs() === 'darwin' ? 'cmd' : 'control', stroke === 'paste' ? 'v' : 'c'];
}

/** A failure is logged under `tag`. */
export async function pressWithLibrary(
  stroke: Stroke,
  tag: string,
  times = 1,
): Promise<'pressed' | 'failed' | 'unavailable'> {
  const library = inputLibrary();
  if (!library) return 'unavailable';
  const keys = keysOf(stroke);
  try {
    await whileInjecting({ keys: MODIFIERS.length + keys.length * times }, async () => {
      // The user's fingers may still be on the shortcut that led here, and would make this another chord.
      for (const modifier of MODIFIERS) orElse(() => toggleKeys(library, [modifier], 'up'), undefined);
      for (let press = 0; press < times; press++) pressKeys(library, keys);
    });
    return 'pressed';
  } catch (error) {
    logger(tag).error(`the keyboard library could not press ${stroke}:`, error);
    return 'failed';
  }
}
