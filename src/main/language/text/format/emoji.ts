// Writes "thumbs up emoji", "three fire emojis" and "dark skin tone waving hand emoji" as their glyphs.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { UNITS } from '../../../../shared/language/english-numbers.ts';
import type { SkinTone } from '../../../../shared/settings/settings.ts';
import { closeUpMarks } from '../../../../shared/text/spacing.ts';
import { WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { commonEmojiNames, emojiIndex } from './emoji-names.ts';

export interface EmojiOptions {
  skinTone?: SkinTone;
  /** The user's own names, which win over the built-in ones. */
  custom?: ReadonlyMap<string, string>;
  enabled?: boolean;
}

/** The glyphs that some words stand for, or nothing. */
type Reader = (words: readonly string[]) => string | undefined;

const MAX_REPEAT = 10;
const MAX_CUE_WORDS = 12;

const COUNTS = new Map([
  ...UNITS.map((word, count) => [word, count] as const).slice(1, MAX_REPEAT + 1),
  ...Object.entries({ a: 1, an: 1, double: 2, triple: 3 }),
]);

const TONE_MODIFIERS: Record<SkinTone, string> = {
  default: '',
  light: '\u{1F3FB}',
  'medium-light': '\u{1F3FC}',
  medium: '\u{1F3FD}',
  'medium-dark': '\u{1F3FE}',
  dark: '\u{1F3FF}',
};

const SPOKEN_TONES = new Map<string, SkinTone>([
  ['light', 'light'],
  ['medium light', 'medium-light'],
  ['light medium', 'medium-light'],
  ['medium', 'medium'],
  ['medium dark', 'medium-dark'],
  ['dark medium', 'medium-dark'],
  ['dark', 'dark'],
  ...['default', 'neutral', 'yellow', 'none', 'no'].map((word) => [word, 'default'] as const),
]);

const TONED_NAME = /^(\S+(?: \S+)?) skin ?tone (.+)$/;
const TAKES_A_TONE = /^(\p{Emoji_Modifier_Base})\uFE0F?$/u;
const MISHEARD_CUE = new RegExp(
  String.raw`${WORD_START}[eia][-\s]?m[ouea]j(?:i|ee|ie|y)(s?)${WORD_END}`,
  'giu',
);
const CUE = new RegExp(`${WORD_START}emojis?${WORD_END}`, 'giu');
/** Matched backwards from a cue, as a look-behind, so that the text before those words is never scanned. */
const WORDS_BEFORE = new RegExp(String.raw`(?<=((?:[\p{L}\p{N}]+[ \t]+){1,${MAX_CUE_WORDS}}))`, 'uy');
const ARTICLE_BEFORE_GLYPH = /\b(?:an?|the|some)\s+(?=\p{Extended_Pictographic}|\p{Regional_Indicator})/giu;

/** Writes "imoji", "a moji" and the other mishearings as "emoji". */
function normaliseEmojiCue(text: string): string {
  return text.replace(MISHEARD_CUE, (_, plural: string) => (plural ? 'emojis' : 'emoji'));
}

function withTone(glyph: string, tone: SkinTone = 'default'): string {
  const base = TAKES_A_TONE.exec(glyph)?.[1];
  return base && TONE_MODIFIERS[tone] ? base + TONE_MODIFIERS[tone] : glyph;
}

function namedReader({ custom, skinTone }: EmojiOptions): Reader {
  const { glyphs, maxWords } = emojiIndex();
  const toned = (name: string, tone: SkinTone | undefined) => {
    const glyph = name.split(' ').length > maxWords ? undefined : (custom?.get(name) ?? glyphs.get(name));
    return glyph && withTone(glyph, tone);
  };
  return (words) => {
    const phrase = words.join(' ');
    const [, toneWords = '', name = ''] = TONED_NAME.exec(phrase) ?? [];
    const spokenTone = SPOKEN_TONES.get(toneWords);
    return toned(phrase, skinTone) ?? (spokenTone && toned(name, spokenTone));
  };
}

function readCounted([first = '', ...rest]: readonly string[], read: Reader): string | undefined {
  const count = /^\d+$/.test(first) ? Number(first) : COUNTS.get(first);
  return count === undefined ? undefined : read(rest)?.repeat(clamp(count, 1, MAX_REPEAT));
}

/**
 * The text before a cue with its longest readable ending written as glyphs; nothing when no ending reads. Several are counted:
 * "I love fire emojis" speaks of them.
 */
function writeEnding(before: string, read: Reader, isSeveral: boolean): string | undefined {
  WORDS_BEFORE.lastIndex = before.length;
  const run = WORDS_BEFORE.exec(before)?.[1] ?? '';
  const spans = [...run.matchAll(/\S+/g)];
  const words = spans.map(([word]) => word.toLowerCase());
  for (const [position, { index }] of spans.entries()) {
    const phrase = words.slice(position);
    const glyphs = (isSeveral ? undefined : read(phrase)) ?? readCounted(phrase, read);
    if (glyphs) return before.slice(0, before.length - run.length + index) + glyphs;
  }
  return undefined;
}

function writeCues(text: string, read: Reader): string {
  let result = '';
  let copied = 0;
  for (const { 0: cue, index } of text.matchAll(CUE)) {
    const before = text.slice(copied, index);
    result += writeEnding(before, read, /s$/i.test(cue)) ?? before + cue;
    copied = index + cue.length;
  }
  return closeUpMarks((result + text.slice(copied)).replace(ARTICLE_BEFORE_GLYPH, ''));
}

export function applySpokenEmoji(text: string, options: EmojiOptions = {}): string {
  const cued = normaliseEmojiCue(text);
  if (cued.search(CUE) < 0) return cued;
  // The older path: common names and a count, no tones, and no way to switch it off.
  if (!FLAGS.emojiNames) return writeCues(cued, (words) => commonEmojiNames().get(words.join(' ')));
  return options.enabled === false ? cued : writeCues(cued, namedReader(options));
}
