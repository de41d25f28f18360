// Typing and key chords through the input library. These throw when they cannot be sent.
import type { Key } from '@nut-tree-fork/nut-js';
import { sleep } from '../../../../shared/basics/time.ts';
import { whileInjecting } from '../../../core/input/echo-gate.ts';
import { inputLibrary, type InputLibrary } from '../../../core/input/input-library.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { typeText } from '../../../core/win32/keys.ts';
import { withClipboardTurn } from '../../../shell/delivery/clipboard-turns.ts';
import { deliverText } from '../../../shell/delivery/deliver-text.ts';
import { randomBetween } from '../pointer/approach.ts';
import { meaningOf, type WordTable } from '../pointer/input-words.ts';
import { keystrokeDelay } from './timing.ts';

/** The library's name for each key, and ours. */
const NAMED_KEYS: WordTable<string> = [
  ['LeftControl', ['ctrl', 'control']],
  ['LeftShift', ['shift']],
  ['LeftAlt', ['alt', 'option']],
  ['LeftSuper', ['win', 'windows', 'meta', 'cmd', 'command']],
  ['Return', ['enter', 'return']],
  ['Tab', ['tab']],
  ['Escape', ['escape', 'esc']],
  ['Backspace', ['backspace']],
  ['Delete', ['delete', 'del']],
  ['Space', ['space']],
  ['Up', ['up', 'arrowup']],
  ['Down', ['down', 'arrowdown']],
  ['Left', ['left', 'arrowleft']],
  ['Right', ['right', 'arrowright']],
];

async function requireLibrary(): Promise<InputLibrary> {
  const library = await inputLibrary();
  if (!library) throw new Error('the input library is not available');
  return library;
}

function libraryName(part: string): string | null {
  if (/^f\d\d?$/.test(part)) return `F${Number(part.slice(1))}`;
  if (/^[a-z]$/.test(part)) return part.toUpperCase();
  return /^\d$/.test(part) ? `Num${part}` : meaningOf(NAMED_KEYS, part);
}

function keyCalled(part: string, library: InputLibrary): Key {
  const name = libraryName(part);
  const found = Object.entries(library.Key).find(([candidate]) => candidate === name)?.[1];
  if (typeof found !== 'number') throw new Error(`"${part}" is not a key that can be pressed`);
  return found;
}

/** The library presses other keys for any other character, and reports success. */
const ASCII_ONLY = /^[\0-\x7F]*$/;

async function typeCharacter(character: string, { keyboard }: InputLibrary): Promise<void> {
  if (ASCII_ONLY.test(character)) await whileInjecting({ keys: 1 }, () => keyboard.type(character));
  else if (!(await typeText(character))) throw new Error(`"${character}" could not be typed`);
}

async function pasteText(text: string): Promise<void> {
  const paste = () => deliverText(text, null, { restoreClipboard: true });
  const { ok, clipboardOnly, error, reason } = await withClipboardTurn(paste);
  if (!ok || clipboardOnly) throw new Error(`the text could not be pasted (${error ?? reason})`);
}

/** One character at a time, at a person's pace. Off Windows a text that is not plain ASCII is pasted whole. */
export async function typeSlowly(text: string): Promise<void> {
  if (!ASCII_ONLY.test(text) && !isWindows()) return pasteText(text);
  const library = await requireLibrary();
  let previous = '';
  for (const character of text) {
    await typeCharacter(character, library);
    await sleep(keystrokeDelay(character, previous));
    previous = character;
  }
}

/** Presses keys such as "ctrl+shift+tab" together. A chord with an unknown key is not pressed at all. */
export async function pressChord(chord: string): Promise<void> {
  const library = await requireLibrary();
  const { keyboard } = library;
  const parts = chord
    .toLowerCase()
    .split('+')
    .map((part) => part.trim())
    .filter(Boolean);
  const [first] = parts;
  if (!first) throw new Error(`"${chord}" names no key`);
  if (parts.length === 1 && first.length === 1) return typeSlowly(first);
  const holdMs = randomBetween(50, 100);
  const keys = parts.map((part) => keyCalled(part, library));
  await whileInjecting({ keys: keys.length }, async () => {
    try {
      await keyboard.pressKey(...keys);
      await sleep(holdMs);
    } finally {
      await keyboard.releaseKey(...keys);
    }
  });
}
