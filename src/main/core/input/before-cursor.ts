// What stands before the cursor in each window, as far as that can be known without reading it: the text that the program
// wrote there last, and what keys and clicks, the user's and our own, have done to it since.
import { platform } from '../../../platform/current.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import { setKeepingLast } from '../../../shared/basics/bounded-map.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';

/** Another program's window by its handle, our own where it has none, or null for whatever has the focus. */
export type Place = AppWindow | number | null;

export interface Before {
  /** The end of what stands there, or of what stood there when it was last known. */
  readonly text: string;
  /** "likely" after an Undo, for each program divides its steps as it likes; "lost" when the cursor may be anywhere. */
  readonly trust: 'sure' | 'likely' | 'lost';
  readonly undone?: Before;
  readonly redone?: Before;
  readonly isTyped?: boolean;
  /** It probably took the place of selected text. */
  readonly hasReplaced?: boolean;
}

const UNKNOWN: Before = { text: '', trust: 'lost' };

const PLACES_KEPT = 20;
const CHARS_KEPT = 200;
/** More than a letter types that is held for as long as a dictation may last. */
const CHANGES_KEPT = 8000;

/** They neither write nor delete, and leave the cursor where it is. */
const IDLE_CHORDS = wordSet(
  `escape capslock numlock scrolllock printscreen pause
  f8 f9 f11 f13 f14 f15 f16 f17 f18 f19 f20 f21 f22 f23 f24
  ctrl+c ctrl+insert ctrl+s ctrl+space ctrl+shift+space ctrl+alt+space`,
);
const WRITTEN_BY: ReadonlyMap<string, string> = new Map(
  Object.entries({ space: ' ', enter: '\n', numpadenter: '\n', tab: '\t', comma: ',', period: '.' }),
);

const lost = ({ text }: Before): Before => ({ text, trust: 'lost' });

/** What people type is nobody's business: one letter stands for them all. */
function writtenBy(chord: string): string | undefined {
  return /^(?:(?:shift\+)?[a-z]|\d)$/.test(chord) ? 'x' : WRITTEN_BY.get(chord);
}

function typed(before: Before, text: string): Before {
  const undone = before.isTyped ? before.undone : before;
  return { text: text.slice(-CHARS_KEPT), trust: before.trust, undone, isTyped: true };
}

/** `chord` is key names joined by "+". Without one, anything may have happened. */
export function afterKey(before: Before, chord = ''): Before {
  if (before.trust === 'lost' || IDLE_CHORDS.has(chord)) return before;
  if (chord === 'ctrl+z' && before.undone) {
    const { undone } = before;
    return { ...undone, trust: undone.trust === 'lost' ? 'lost' : 'likely', redone: before };
  }
  if (chord === 'ctrl+y' || chord === 'ctrl+shift+z') return before.redone ?? lost(before);
  if (chord === 'backspace') return typed(before, [...before.text].slice(0, -1).join(''));
  const written = writtenBy(chord);
  return written === undefined ? lost(before) : typed(before, before.text + written);
}

export const windowInFront = (): number | null => platform().screen.windowInFront?.() ?? null;

/** What was written last in each place, and what has become of it with each change since. */
const places = new Map<Place, Before[]>();

interface Change {
  window: number | null;
  chord?: string;
  times: number;
}

/** What brings another window to the front, such as Alt+Tab, changes nothing in the one that it began in. */
let latest: Change | undefined;

/** Where the host cannot tell the windows apart, it may have been any of them. */
function changesIn(window: number | null): Before[][] {
  return [...places].flatMap(([place, changes]) => (window === null || place === window ? [changes] : []));
}

function settle(): void {
  if (latest && latest.window === windowInFront()) {
    const { window, chord, times } = latest;
    for (const changes of changesIn(window)) {
      let before = changes.at(-1) ?? UNKNOWN;
      for (let count = 0; count < times; count++) before = afterKey(before, chord);
      changes.push(before);
      if (changes.length > CHANGES_KEPT) changes.splice(0, CHANGES_KEPT / 2);
    }
  }
  latest = undefined;
}

/** Called as a key or a button goes down, with the chord where it is known. */
export function noteFieldChange(chord?: string, times = 1): void {
  settle();
  latest = { window: windowInFront(), chord, times };
}

/** For the last changes when they have been taken back, such as letters that were not meant to be typed. */
export function forgetFieldChanges(count: number): void {
  settle();
  for (const changes of changesIn(windowInFront())) changes.splice(Math.max(1, changes.length - count));
}

export function beforeCursor(place: Place): Before {
  settle();
  return places.get(place)?.at(-1) ?? UNKNOWN;
}

/** Whatever keys were pressed for it. */
export function noteBeforeCursor(place: Place, before: Before): void {
  settle();
  places.delete(place);
  setKeepingLast(places, place, [before], PLACES_KEPT);
}

/** Called once the text is in the field. `undone` is what stood there before. */
export function noteWritten(place: Place, text: string, undone: Before, hasReplaced = false): void {
  noteBeforeCursor(place, { text: text.slice(-CHARS_KEPT), trust: 'sure', undone, hasReplaced });
}

/** What the program wrote there last, where the cursor still stands behind it and all of it is known. */
export function writtenLast({ text, trust, undone, isTyped }: Before): string | undefined {
  return trust === 'sure' && undone && !isTyped && text.length < CHARS_KEPT ? text : undefined;
}
