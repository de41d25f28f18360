// How alike a heard word and a known spelling are, by sound and by letters.
import { clamp } from '../../../shared/basics/numbers.ts';
import { normalizeToken } from './normalize.ts';

export interface MatchScore {
  matched: boolean;
  distance: number;
  sameSound: boolean;
  /** From 0 to 1. */
  confidence: number;
}

const VOWELS = /[aeiou]/g;
const DISTANCE_TO_NOTHING = 99;
const SAME_SOUND_BONUS = 0.15;
const OTHER_SOUND_WEIGHT = 0.8;

/** Applied in order, each to the output of the one before. */
const SOUND_RULES: readonly (readonly [RegExp, string])[] = [
  // Silent and borrowed openings.
  [/^(?:[kgpm](?=n)|p(?=s)|w(?=r))/, ''],
  [/^x/, 'z'],
  [/^wh/, 'w'],
  // Letter groups that make one sound.
  [/ough/g, 'of'],
  [/augh/g, 'af'],
  [/tch/g, 'ch'],
  [/sch/g, 'sk'],
  [/ph/g, 'f'],
  [/gh/g, 'g'],
  [/ck/g, 'k'],
  [/dg/g, 'j'],
  [/sh/g, 'x'],
  [/ch/g, 'k'],
  [/th/g, 't'],
  [/wh/g, 'w'],
  [/qu/g, 'kw'],
  [/kn/g, 'n'],
  [/mb$/, 'm'],
  // Soft and hard c and g.
  [/c(?=[eiy])/g, 's'],
  [/c/g, 'k'],
  [/g(?=[eiy])/g, 'j'],
  // Single letters that a recogniser confuses.
  [/q/g, 'k'],
  [/x/g, 'ks'],
  [/z/g, 's'],
  [/v/g, 'f'],
  [/w/g, 'v'],
  [/y/g, 'i'],
  [/h/g, ''],
];

/** A key under which words that sound alike meet: "knight" and "night" both give "ngt". */
export function soundKey(word: string | null | undefined): string {
  let key = normalizeToken(word);
  if (key.length <= 2) return key;
  for (const [pattern, sound] of SOUND_RULES) key = key.replace(pattern, sound);
  return (key.charAt(0) + key.slice(1).replace(VOWELS, '')).replace(/(.)\1+/gu, '$1');
}

/**
 * The optimal-string-alignment distance when it is at most `max`, else -1. Unlike plain Levenshtein distance, two
 * swapped neighbours count as one edit. Only a band of `max` cells beside the diagonal is computed.
 */
export function boundedDistance(first: string, second: string, max: number): number {
  if (first === second) return 0;
  if (Math.abs(first.length - second.length) > max) return -1;
  const beyond = max + 1;
  const width = second.length + 1;
  let twoAbove = new Int32Array(width);
  let above = new Int32Array(width).map((_, column) => column);
  let row = new Int32Array(width);
  for (let line = 1; line <= first.length; line++) {
    row.fill(beyond);
    row[0] = line;
    let lowest = line;
    for (let column = Math.max(1, line - max); column <= Math.min(second.length, line + max); column++) {
      const cost = first[line - 1] === second[column - 1] ? 0 : 1;
      const swapped = first[line - 1] === second[column - 2] && first[line - 2] === second[column - 1];
      const cell = Math.min(
        (above[column] ?? beyond) + 1,
        (row[column - 1] ?? beyond) + 1,
        (above[column - 1] ?? beyond) + cost,
        swapped ? (twoAbove[column - 2] ?? beyond) + cost : beyond,
      );
      row[column] = cell;
      lowest = Math.min(lowest, cell);
    }
    if (lowest > max) return -1;
    [twoAbove, above, row] = [above, row, twoAbove];
  }
  const distance = above[second.length] ?? beyond;
  return distance > max ? -1 : distance;
}

/** The optimal-string-alignment distance of two strings as given. Meant for words and short phrases. */
export function editDistance(first: string, second: string): number {
  return boundedDistance(first, second, Math.max(first.length, second.length));
}

/** The largest distance that a match of this length may span. */
export function distanceBudget(length: number, sameSound: boolean): number {
  if (length <= 2) return 0;
  if (!sameSound) return length >= 5 ? 1 : 0;
  return length === 3 ? 1 : clamp(Math.round(length / 3.5), 2, 4);
}

function noMatch(distance: number, sameSound = false): MatchScore {
  return { matched: false, distance, sameSound, confidence: 0 };
}

export function scoreMatch(heard: string | null | undefined, known: string | null | undefined): MatchScore {
  const heardForm = normalizeToken(heard);
  const knownForm = normalizeToken(known);
  if (!heardForm || !knownForm) return noMatch(DISTANCE_TO_NOTHING);
  if (heardForm === knownForm) return { matched: true, distance: 0, sameSound: true, confidence: 1 };

  const distance = editDistance(heardForm, knownForm);
  if (heardForm.length === 1 || knownForm.length === 1) return noMatch(distance);
  const sameSound = soundKey(heardForm) === soundKey(knownForm);
  const length = Math.max(heardForm.length, knownForm.length);
  if (distance > distanceBudget(length, sameSound)) return noMatch(distance, sameSound);

  const similarity = 1 - distance / length;
  const confidence = sameSound ? similarity + SAME_SOUND_BONUS : similarity * OTHER_SOUND_WEIGHT;
  return { matched: true, distance, sameSound, confidence: Math.min(1, confidence) };
}
