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
  /** "likely" after an Undo, for each program divides its steps as it likes, and after a click; "lost" when the cursor may be anywhere. */
  readonly trust: 'sure' | 'likely' | 'lost';
  readonly undone?: Before;
  readonly redone?: Before;
  readonly isTyped?: boolean;
  /** It probably took the place of selected text. */
  readonly hasReplaced?: boolean;
  /** What was known when the cursor was lost last. The keys that it was found again by may have gone to another window. */
  readonly whenLost?: Before;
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
  volumeup volumedown volumemute mediaplaypause medianext mediaprev
  ctrl+c ctrl+insert ctrl+s ctrl+space ctrl+shift+space ctrl+alt+space`,
);
const END_CHORDS = wordSet('end ctrl+end');
const WRITTEN_BY: ReadonlyMap<string, string> = new Map(
  Object.entries({
    space: ' ',
    enter: '\n',
    numpadenter: '\n',
    tab: '\t',
    comma: ',',
    period: '.',
    'shift+1': '!',
    'shift+slash': '?',
    'shift+semicolon': ':',
  }),
);
/** The last four are letters on an Arabic keyboard. */
const LETTER_CHORD = /^(?:(?:shift\+)?[a-z]|\d|semicolon|quote|bracketleft|bracketright)$/;

/** What people type is nobody's business: one letter stands for them all. */
const LETTER = 'x';

const lost = ({ text, undone, whenLost }: Before): Before => whenLost ?? { text, trust: 'lost', undone };
const lastLost = (before: Before) => (before.trust === 'lost' ? before : before.whenLost);

function writtenBy(chord: string): string | undefined {
  return LETTER_CHORD.test(chord) ? LETTER : WRITTEN_BY.get(chord);
}

function typed(before: Before, text: string): Before {
  const whenLost = lastLost(before);
  if (whenLost && /(?:^|\s)$/.test(text)) return whenLost;
  const undone = before.isTyped ? before.undone : before;
  return { text: text.slice(-CHARS_KEPT), trust: 'sure', undone, isTyped: true, whenLost };
}

/** Whoever goes to the end does so to write on behind what stands there. */
function atEnd(before: Before): Before {
  return before.trust === 'lost' ? typed(before, LETTER) : { ...before, trust: 'likely' };
}

/** `chord` is key names joined by "+", or "click". Without one, anything may have happened. */
export function afterKey(before: Before, chord = ''): Before {
  if (IDLE_CHORDS.has(chord)) return before;
  // Most clicks into a text are made to write on behind it.
  if (chord === 'click') return before.trust === 'lost' ? before : { ...before, trust: 'likely' };
  if (END_CHORDS.has(chord)) return atEnd(before);
  // It puts the cursor back to what it changes, wherever that was.
  if (chord === 'ctrl+z' && before.undone) {
    const { undone } = before;
    const trust = undone.trust === 'lost' ? 'lost' : 'likely';
    return { ...undone, trust, redone: before, whenLost: lastLost(before) };
  }
  if (chord === 'ctrl+y' || chord === 'ctrl+shift+z') return before.redone ?? lost(before);
  const known = before.trust === 'lost' ? '' : before.text;
  if (chord === 'backspace' && known) return typed(before, [...known].slice(0, -1).join(''));
  const written = writtenBy(chord);
  return written === undefined ? lost(before) : typed(before, known + written);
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
    if (!places.has(window)) setKeepingLast(places, window, [UNKNOWN], PLACES_KEPT);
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
  const known = places.get(place)?.at(-1);
  if (known || windowInFront() !== null) return known ?? UNKNOWN;
  const anywhere = places.get(null)?.at(-1) ?? UNKNOWN;
  // The click after it may have brought this window to the front.
  return anywhere.trust === 'sure' ? anywhere : { ...anywhere, trust: 'lost' };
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
