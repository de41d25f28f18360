// The colour that a document is written in: the one asked for, one that the user is known to like, or their brand's.
import { answerOr } from '../../../../shared/basics/attempt.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { memoryDir } from '../../../agent/memory/folder.ts';
import { listAllFacts } from '../../../agent/memory/sections/overview.ts';
import { brandColour } from './brand-colour.ts';

export interface PersonalAccent {
  /** Six upper-case hexadecimal digits. */
  hex: string;
  from: 'asked' | 'memory' | 'brand kit';
}

const SIX_DIGITS = /#([\da-f]{6})(?![\p{L}\p{N}_])/iu;
const THREE_DIGITS = /#([\da-f]{3})(?![\p{L}\p{N}_])/iu;

/** The first row with a word in the text counts, so a shade stands before its colour. */
const COLOURS: readonly [hex: string, english: string, arabic?: string][] = [
  ['1F2A5A', 'navy, navy blue', 'كحلي'],
  ['1E5B3A', 'dark green, deep green, forest green, bottle green', 'اخضر غامق, أخضر غامق'],
  ['047857', 'emerald'],
  ['0F766E', 'teal'],
  ['0284C7', 'sky blue, light blue'],
  ['1D4ED8', 'blue, royal blue, cobalt blue', 'ازرق, أزرق'],
  ['15803D', 'green', 'اخضر, أخضر'],
  ['7F1D1D', 'burgundy, maroon, wine', 'نبيتي'],
  ['B91C1C', 'red', 'احمر, أحمر'],
  ['BE185D', 'pink, hot pink', 'بمبي, وردي'],
  ['6D28D9', 'purple, violet', 'بنفسجي, موف'],
  ['C2410C', 'orange', 'برتقالي'],
  ['A16207', 'gold, golden', 'ذهبي'],
  ['A16207', 'yellow', 'اصفر, أصفر'],
  ['78350F', 'brown', 'بني'],
  ['1F1F1F', 'black, charcoal', 'اسود, أسود'],
  ['475569', 'grey, gray', 'رمادي'],
];

function anyWord(english: string, arabic?: string): RegExp {
  const whole = `${WORD_START}${anyOf(english)}${WORD_END}`;
  return new RegExp(arabic ? `${whole}|${anyOf(arabic)}` : whole, 'iu');
}

const COLOUR_WORDS = COLOURS.map(([hex, ...words]) => ({ hex, pattern: anyWord(...words) }));

function accentFromText(text: string): string | undefined {
  const six = SIX_DIGITS.exec(text)?.[1];
  const three = THREE_DIGITS.exec(text)?.[1]?.replace(/./g, '$&$&');
  return (six ?? three)?.toUpperCase() ?? COLOUR_WORDS.find(({ pattern }) => pattern.test(text))?.hex;
}

const SPEAKS_OF_COLOUR = /colou?r|palette|#[\da-f]{3,6}(?![\p{L}\p{N}_])|لون|ألوان|الوان/iu;
const SPEAKS_OF_OWN = anyWord(
  "brand, brand's, our, my, favourite, favorite, i like, i love, i prefer, company, logo, palette, colour are, colour is, color are, color is, colours are, colours is, colors are, colors is",
  'لوني, ألوان, الوان, المفضل, البراند, الهوية',
);

/** From the newest fact about the user's own colours that names one. */
function accentFromFacts(facts: readonly { text: string }[]): string | undefined {
  return facts
    .filter(({ text }) => SPEAKS_OF_COLOUR.test(text) && SPEAKS_OF_OWN.test(text))
    .map(({ text }) => accentFromText(text))
    .find(Boolean);
}

function fromAsked(asked: string): string | undefined {
  const value = asked.trim();
  return accentFromText(/^[\da-f]{6}$/i.test(value) ? `#${value}` : value);
}

function fromBrand(): string | undefined {
  const seed = brandColour.current?.();
  return seed ? accentFromText(`#${seed.replace(/^#/, '')}`) : undefined;
}

/** A source that fails is passed over. Null leaves the document its theme's own colour. */
export function personalAccent(asked = ''): PersonalAccent | null {
  const sources: [PersonalAccent['from'], () => string | undefined][] = [
    ['asked', () => fromAsked(asked)],
    ['memory', () => accentFromFacts(listAllFacts(memoryDir()))],
    ['brand kit', fromBrand],
  ];
  for (const [from, find] of sources) {
    const hex = answerOr(find, '');
    if (hex) return { hex, from };
  }
  return null;
}
