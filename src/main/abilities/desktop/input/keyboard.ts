// Typing and key chords through the input library. These throw when they cannot be sent.
import { sleep } from '../../../../shared/basics/time.ts';
import { whileInjecting } from '../../../core/input/echo-gate.ts';
import { inputLibrary, type InputLibrary } from '../../../core/input/input-library.ts';
import { toggleKeys } from '../../../core/input/library-keys.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { typeText } from '../../../core/win32/keys.ts';
import { withClipboardTurn } from '../../../shell/delivery/clipboard-turns.ts';
import { deliverText } from '../../../shell/delivery/deliver-text.ts';
import { randomBetween } from '../pointer/approach.ts';
import { meaningOf, type WordTable } from '../pointer/input-words.ts';
import { keystrokeDelay } from './timing.ts';

/** The library's name for each key, and ours. */
const NAMED_KEYS: WordTable<string> = [
  ['control', ['ctrl', 'control']],
  ['shift', ['shift']],
  ['alt', ['alt', 'option']],
  ['meta', ['win', 'windows', 'meta', 'cmd', 'command']],
  ['return', ['enter', 'return']],
  ['tab', ['tab']],
  ['escape', ['escape', 'esc']],
  ['backspace', ['backspace']],
  ['delete', ['delete', 'del']],
  ['space', ['space']],
  ['up', ['up', 'arrowup']],
  ['down', ['down', 'arrowdown']],
  ['left', ['left', 'arrowleft']],
  ['right', ['right', 'arrowright']],
];

function requireLibrary(): InputLibrary {
  const library = inputLibrary();
  if (!library) throw new Error('the input library is not available');
  return library;
}

function keyCalled(part: string): string {
  const functionKey = /^f0?([1-9]|1\d|2[0-4])$/.exec(part)?.[1];
  const name = functionKey ? `f${functionKey}` : /^[a-z\d]$/.test(part) ? part : meaningOf(NAMED_KEYS, part);
  if (!name) throw new Error(`"${part}" is not a key that can be pressed`);
  return name;
}

/** The library presses other keys for any other character, and reports success. */
const ASCII_ONLY = /^[\0-\x7F]*$/;

async function typeCharacter(character: string, library: InputLibrary): Promise<void> {
  if (ASCII_ONLY.test(character)) await whileInjecting({ keys: 1 }, () => library.typeString(character));
  else if (!(await typeText(character))) throw new Error(`"${character}" could not be typed`);
}

async function pasteText(text: string): Promise<void> {
  const paste = () => deliverText(text, null, { restoreClipboard: true });
  const { ok, clipboardOnly, error, reason } = await withClipboardTurn(paste);
  if (!ok || clipboardOnly) throw new Error(`the text could not be pasted (${error ?? reason})`);
}

async function keyboardHas(text: string): Promise<boolean> {
  return ASCII_ONLY.test(text) && (await inputLibrary()?.canType?.(text)) !== false;
}

/** One character at a time, at a person's pace. Off Windows a text that the keyboard lacks a character of is pasted whole. */
export async function typeSlowly(text: string): Promise<void> {
  if (!isWindows() && !(await keyboardHas(text))) return pasteText(text);
  const library = requireLibrary();
  let previous = '';
  for (const character of text) {
    await typeCharacter(character, library);
    await sleep(keystrokeDelay(character, previous));
    previous = character;
  }
}

/** Presses keys such as "ctrl+shift+tab" together. A chord with an unknown key is not pressed at all. */
export async function pressChord(chord: string): Promise<void> {
  const library = requireLibrary();
  const written = chord.trim().toLowerCase();
  if (written.length === 1) return typeSlowly(written);
  const holdMs = randomBetween(50, 100);
  const keys = written.split('+').map((part) => keyCalled(part.trim()));
  await whileInjecting({ keys: keys.length }, async () => {
    try {
      await toggleKeys(library, keys, 'down');
      await sleep(holdMs);
    } finally {
      await toggleKeys(library, keys, 'up');
    }
  });
}
