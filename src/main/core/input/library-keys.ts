// The few keystrokes of our own that are pressed through the input library where the Windows helper is not at hand.
import { logger } from '../log/logger.ts';
import { runningOs } from '../machine/os.ts';
import { whileInjecting } from './echo-gate.ts';
import { inputLibrary, type InputLibrary, type KeyEdge } from './input-library.ts';

/** The last is the key, and the others are modifiers. */
function toggleKeys(library: InputLibrary, keys: readonly string[], edge: KeyEdge): Promise<void> {
  return library.keyToggle(keys.at(-1) ?? '', edge, keys.slice(0, -1));
}

export async function pressKeys(library: InputLibrary, keys: readonly string[]): Promise<void> {
  try {
    await toggleKeys(library, keys, 'down');
  } finally {
    await toggleKeys(library, keys, 'up');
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

/** What the library calls the keys of a chord. A letter, a digit and an F key have the same name. */
const LIBRARY_NAMES: Readonly<Record<string, string>> = {
  ctrl: 'control',
  shift: 'shift',
  alt: 'alt',
  enter: 'return',
  tab: 'tab',
  escape: 'escape',
  backspace: 'backspace',
  delete: 'delete',
  insert: 'insert',
  space: 'space',
  up: 'up',
  down: 'down',
  left: 'left',
  right: 'right',
  home: 'home',
  end: 'end',
  pageup: 'pageup',
  pagedown: 'pagedown',
  plus: '=',
  minus: '-',
  comma: ',',
  period: '.',
  slash: '/',
  backslash: '\\',
  grave: '`',
  volumeup: 'audio_vol_up',
  volumedown: 'audio_vol_down',
  volumemute: 'audio_mute',
  mediaplaypause: 'audio_play',
  medianext: 'audio_next',
  mediaprev: 'audio_prev',
};
const SAME_NAME = /^(?:[a-z\d]|f[1-9]|f1\d|f2[0-4])$/;

type Pressed = 'pressed' | 'failed' | 'unavailable';

/** A failure is logged under `tag`. `chord` is what the keys are called elsewhere. */
async function press(
  keys: readonly string[],
  tag: string,
  times: number,
  chord: string | undefined,
): Promise<Pressed> {
  const library = inputLibrary();
  if (!library) return 'unavailable';
  try {
    await whileInjecting({ keys: MODIFIERS.length + keys.length * times, chord, times }, async () => {
      // The user's fingers may still be on the shortcut that led here, and would make this another chord.
      for (const modifier of MODIFIERS) await toggleKeys(library, [modifier], 'up').catch(() => {});
      for (let count = 0; count < times; count++) await pressKeys(library, keys);
    });
    return 'pressed';
  } catch (error) {
    logger(tag).error(`the keyboard library could not press ${keys.join('+')}:`, error);
    return 'failed';
  }
}

export function pressWithLibrary(stroke: Stroke, tag: string, times = 1): Promise<Pressed> {
  return press(keysOf(stroke), tag, times, stroke === 'copy' ? 'ctrl+c' : stroke);
}

/** `chord` is key names joined by "+": "ctrl+shift+t", "escape". Undefined for one with a key that the library lacks. */
function keysOfChord(chord: string): string[] | undefined {
  const keys = chord.split('+').map((name) => (SAME_NAME.test(name) ? name : LIBRARY_NAMES[name]));
  return keys.every((key) => key !== undefined) ? keys : undefined;
}

export async function pressChordWithLibrary(chord: string, tag: string, times = 1): Promise<Pressed> {
  const keys = keysOfChord(chord);
  return keys ? press(keys, tag, times, chord) : 'unavailable';
}

/** From now on the program in front gets none of these chords, where the library can see to that. */
export async function takeChordsWithLibrary(chords: readonly string[]): Promise<void> {
  const keys = chords.map(keysOfChord).filter((each) => each !== undefined);
  await inputLibrary()?.takeChords?.(keys);
}
