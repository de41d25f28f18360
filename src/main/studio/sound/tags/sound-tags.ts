// What the tags of a sound file say, whatever its format. The first source that has a value wins.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { normaliseKey } from '../theory/notes.ts';

const MOST_EXTRA_WORDS = 40;
const LONGEST_EXTRA_WORDS = 300;

export interface SoundTags {
  title: string | null;
  description: string | null;
  genre: string | null;
  artist: string | null;
  comment: string | null;
  bpm: number | null;
  /** Such as "A# minor". */
  key: string | null;
  /** A category of the Universal Category System, as it was written. */
  ucs: string | null;
  /** Further phrases to search by. */
  extraWords: string[];
}

export type TagField = Exclude<keyof SoundTags, 'extraWords'> | 'words';

export function emptyTags(): SoundTags {
  return {
    title: null,
    description: null,
    genre: null,
    artist: null,
    comment: null,
    bpm: null,
    key: null,
    ucs: null,
    extraWords: [],
  };
}

export function cleanText(text: string): string {
  return collapseSpaces(text.replace(/[\0-\x08\x0B\x0C\x0E-\x1F]+/g, ' '));
}

function parseBpm(text: string): number | null {
  const [number] = /\d+(?:[.,]\d+)?/.exec(text) ?? [];
  const bpm = Number(number?.replace(',', '.'));
  return bpm >= 20 && bpm <= 400 ? roundTo(bpm, 2) : null;
}

function addWords(words: string[], text: string): void {
  const phrase = text.slice(0, LONGEST_EXTRA_WORDS).trim();
  if (phrase && words.length < MOST_EXTRA_WORDS && !words.includes(phrase)) words.push(phrase);
}

/** Fills a field that is still empty. */
export function setTag(tags: SoundTags, field: TagField, value: string): void {
  const text = cleanText(value);
  if (!text) return;
  if (field === 'words') addWords(tags.extraWords, text);
  else if (field === 'bpm') tags.bpm ??= parseBpm(text);
  else if (field === 'key') tags.key ??= normaliseKey(text);
  else tags[field] ??= text;
}
