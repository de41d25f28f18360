// How alike a heard word and a known spelling are, by sound and by letters.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { normalizeToken } from './normalize.ts';

export interface MatchScore {
  matched: boolean;
  distance: number;
  sameSound: boolean;
  /** From 0 to 1. */
  confidence: number;
}

const VOWELS = new Set('aeiou');
const SOFTENING_VOWELS = new Set('eiy');
const DISTANCE_TO_NOTHING = 99;
const SAME_SOUND_BONUS = 0.15;
const OTHER_SOUND_WEIGHT = 0.8;

/** A spelling and its sound. The rules of a table apply in order, each to the output of the one before. */
type SoundRules = readonly (readonly [spelling: string, sound: string])[];

const OPENINGS: SoundRules = Object.entries({
  kn: 'n',
  gn: 'n',
  pn: 'n',
  ps: 's',
  wr: 'r',
  mn: 'n',
  x: 'z',
  wh: 'w',
});

const LETTER_GROUPS: SoundRules = Object.entries({
  ough: 'of',
  augh: 'af',
  tch: 'ch',
  sch: 'sk',
  ph: 'f',
  gh: 'g',
  ck: 'k',
  dg: 'j',
  sh: 'x',
  ch: 'k',
  th: 't',
  wh: 'w',
  qu: 'kw',
  kn: 'n',
});
const ANY_LETTER_GROUP = new RegExp(LETTER_GROUPS.map(([spelling]) => spelling).join('|'));

/** Single letters that a recogniser confuses. */
const LETTERS = new Map(Object.entries({ c: 'k', q: 'k', x: 'ks', z: 's', v: 'f', w: 'v', y: 'i', h: '' }));
/** The sounds of c and g before e, i or y. */
const SOFT_LETTERS = new Map(Object.entries({ c: 's', g: 'j' }));

function foldLetterGroups(word: string): string {
  const opening = OPENINGS.find(([spelling]) => word.startsWith(spelling));
  let folded = opening ? word.replace(...opening) : word;
  if (ANY_LETTER_GROUP.test(folded)) {
    for (const [spelling, sound] of LETTER_GROUPS) folded = folded.replaceAll(spelling, sound);
  }
  return folded.endsWith('mb') ? folded.slice(0, -1) : folded;
}

/** A key under which words that sound alike meet: "knight" and "night" both give "ngt". */
export function soundKey(word: string | null | undefined): string {
  const form = normalizeToken(word);
  if (form.length <= 2) return form;
  const letters = foldLetterGroups(form);
  let key = '';
  let last = '';
  for (let at = 0; at < letters.length; at++) {
    const letter = letters.charAt(at);
    const softened = SOFTENING_VOWELS.has(letters.charAt(at + 1)) ? SOFT_LETTERS.get(letter) : undefined;
    for (const sound of softened ?? LETTERS.get(letter) ?? letter) {
      // Only an opening vowel is kept, and a run of one sound is written once.
      if (sound === last || (last !== '' && VOWELS.has(sound))) continue;
      key += sound;
      last = sound;
    }
  }
  return key;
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
