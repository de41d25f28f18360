// The words that a model uses for modifier keys, mouse buttons and the wheel.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asStrings } from '../../../../shared/basics/records.ts';
import { num, str } from '../../../agent/tools/arguments.ts';

const MODIFIER_ORDER = ['ctrl', 'shift', 'alt'] as const;
export type Modifier = (typeof MODIFIER_ORDER)[number];
export type MouseButton = 'left' | 'right' | 'middle';
export type ScrollDirection = 'up' | 'down' | 'left' | 'right';

export const MAX_NOTCHES = 30;
const DEFAULT_NOTCHES = 3;

/** Rows of a meaning and the words for it. */
export type WordTable<Meaning> = readonly (readonly [meaning: Meaning, words: readonly string[]])[];

export function meaningOf<Meaning>(table: WordTable<Meaning>, word: unknown): Meaning | null {
  const key = str(word).trim().toLowerCase();
  return table.find(([, words]) => words.includes(key))?.[0] ?? null;
}

const MODIFIER_WORDS: WordTable<Modifier> = [
  ['ctrl', ['ctrl', 'control', 'ctl', 'strg']],
  ['shift', ['shift']],
  ['alt', ['alt', 'option', 'opt', 'menu']],
];

const REFUSED_MODIFIERS: WordTable<string> = [
  [
    'the Windows key opens the Start menu when it is released, so it is never held under a click',
    ['win', 'windows', 'meta', 'super'],
  ],
  ['this is Windows — Cmd is a Mac key. Ctrl is what multi-selects here', ['cmd', 'command']],
];

const BUTTON_WORDS: WordTable<MouseButton> = [
  ['left', ['left', 'primary']],
  ['right', ['right', 'secondary', 'context']],
  ['middle', ['middle', 'wheel', 'centre', 'center']],
];

const DIRECTION_WORDS: WordTable<ScrollDirection> = [
  ['up', ['up']],
  ['down', ['down']],
  ['left', ['left']],
  ['right', ['right']],
];

function refusalOf(word: string): string {
  const reason = meaningOf(REFUSED_MODIFIERS, word);
  return reason
    ? `"${word}": ${reason}`
    : `"${word}" is not a key that can be held under a click (ctrl, shift or alt)`;
}

/** Reads a text such as "Ctrl+Shift", or a list of such texts. */
export function parseModifiers(value: unknown): { modifiers: Modifier[]; refused: string[] } {
  const words = asStrings([value].flat())
    .flatMap((text) => text.toLowerCase().split(/[+,\s]+/))
    .filter(Boolean);
  const meant = words.map((word) => meaningOf(MODIFIER_WORDS, word));
  return {
    modifiers: MODIFIER_ORDER.filter((modifier) => meant.includes(modifier)),
    refused: words.filter((_, index) => !meant[index]).map(refusalOf),
  };
}

function modifierCombo(modifiers: readonly string[]): string {
  return MODIFIER_ORDER.filter((modifier) => modifiers.includes(modifier)).join('+');
}

/** "ctrl+shift+", to stand before the name of a gesture; empty without modifiers. */
export function modifierPrefix(modifiers: readonly string[] = []): string {
  const combo = modifierCombo(modifiers);
  return combo && `${combo}+`;
}

export function parseButton(value: unknown): MouseButton | null {
  return str(value) ? meaningOf(BUTTON_WORDS, value) : 'left';
}

export function parseScrollDirection(value: unknown): ScrollDirection | null {
  return str(value) ? meaningOf(DIRECTION_WORDS, value) : 'down';
}

export function clampNotches(value: unknown): number {
  return clamp(Math.round(Math.abs(num(value, 0))) || DEFAULT_NOTCHES, 1, MAX_NOTCHES);
}
