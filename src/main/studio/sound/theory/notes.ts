// Notes and keys, and how they are written.

export const NOTE_NAMES = ['C', 'C#', 'D', 'D#', 'E', 'F', 'F#', 'G', 'G#', 'A', 'A#', 'B'] as const;

export type NoteName = (typeof NOTE_NAMES)[number];
export type Mode = 'major' | 'minor';

const LETTER_PITCHES = new Map([
  ['C', 0],
  ['D', 2],
  ['E', 4],
  ['F', 5],
  ['G', 7],
  ['A', 9],
  ['B', 11],
]);

/** The pitch of each number on the wheel of keys that DJs use. */
const CAMELOT: Readonly<Record<Mode, readonly number[]>> = {
  minor: [8, 3, 10, 5, 0, 7, 2, 9, 4, 11, 6, 1],
  major: [11, 6, 1, 8, 3, 10, 5, 0, 7, 2, 9, 4],
};

const NO_KEY = /^(?:o|off|none|n\/a|na|-|x|atonal|unknown)$/i;
const CAMELOT_KEY = /^0?(\d{1,2}) ?([ab])$/i;
const NUMBERED_KEY = /^0?(\d{1,2}) ?([dm])$/i;
const WRITTEN_KEY = /^([a-g]) ?(#|sharp|is|b|flat|es)?(.*)$/i;
const ACCIDENTALS = new Map([
  ['#', 1],
  ['sharp', 1],
  ['is', 1],
  ['b', -1],
  ['flat', -1],
  ['es', -1],
]);
const MINOR = /^(?:m|-|min|minor|moll|mi|aeolian)\.?$/i;
const MAJOR = /^(?:maj|major|dur|ma|ionian)\.?$/i;

export interface MusicalKey {
  key: NoteName;
  mode: Mode;
}

function keyOf(pitch: number | undefined, mode: Mode): MusicalKey | null {
  const key = pitch === undefined ? undefined : NOTE_NAMES[(pitch + 12) % 12];
  return key ? { key, mode } : null;
}

/** Null when the text names no mode that exists. Nothing written means major. */
function modeIn(text: string): Mode | null {
  // Of a single letter, only its size tells.
  if (text === '' || text === 'M' || MAJOR.test(text)) return 'major';
  return MINOR.test(text) ? 'minor' : null;
}

/** Reads "Bb minor", "F#m", "8A" and "1d". Flats become sharps. */
export function parseKey(text: string): MusicalKey | null {
  const written = text
    .replaceAll('♯', '#')
    .replaceAll('♭', 'b')
    .replaceAll('_', ' ')
    .replace(/\s+/g, ' ')
    .trim();
  if (!written || NO_KEY.test(written)) return null;
  const [, camelot, side] = CAMELOT_KEY.exec(written) ?? [];
  if (camelot) {
    const mode = side?.toLowerCase() === 'a' ? 'minor' : 'major';
    return keyOf(CAMELOT[mode][Number(camelot) - 1], mode);
  }
  const [, number, kind] = NUMBERED_KEY.exec(written) ?? [];
  if (number) {
    const mode = kind?.toLowerCase() === 'm' ? 'minor' : 'major';
    const isOnWheel = Number(number) >= 1 && Number(number) <= 12;
    return isOnWheel ? keyOf(CAMELOT[mode][(Number(number) + 6) % 12], mode) : null;
  }
  return parseWrittenKey(written);
}

function parseWrittenKey(written: string): MusicalKey | null {
  const [, letter = '', accidental = '', rest = ''] = WRITTEN_KEY.exec(written) ?? [];
  const pitch = LETTER_PITCHES.get(letter.toUpperCase());
  if (pitch === undefined) return null;
  const shift = ACCIDENTALS.get(accidental);
  // An accidental is written small, so that of "F Flat" and "CB" is no accidental but a mode that does not exist.
  const mode = modeIn((shift === undefined ? accidental + rest : rest).trim());
  return mode && keyOf(pitch + (shift ?? 0), mode);
}

/** A key as it is stored, such as "A# minor". */
export function normaliseKey(text: unknown): string | null {
  const found = typeof text === 'string' ? parseKey(text) : null;
  return found && `${found.key} ${found.mode}`;
}
