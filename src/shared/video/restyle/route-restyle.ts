// Reads a request that asks for nothing but another look, length or format, so that it needs no model.
import { clamp } from '../../basics/numbers.ts';
import { westernDigits } from '../../language/arabic.ts';
import { anyPhrase, WORD_END, WORD_START } from '../../text/word-sets.ts';
import { withLook } from '../colour/asked-colours.ts';
import { parseFormat, type FormatId } from '../formats.ts';
import { PRESET_DEFAULT_MODE, PRESET_IDS, type PresetId, type StoryboardStyle } from '../storyboard.ts';
import {
  AR_COLORS,
  AR_FILLER,
  BLACK,
  COLOR_NAMES,
  COLOR_SYNONYMS,
  DARK,
  EN_FILLER,
  FORMAT_WORDS,
  LIGHT,
  LONGER,
  OTHER_STYLE,
  PRESET_WORDS,
  SHORTER,
  WHITE,
} from './restyle-words.ts';
import { SpokenText } from './spoken-text.ts';

const SECONDS_FIGURE =
  /(?<![\d.])(\d{1,3}(?:\.\d+)?)\s*-?\s*(?:seconds?|secs?|s|ثانية|ثانيه|ثواني|ثوان|ث)(?!\p{L})/gu;
const MINUTES_FIGURE =
  /(?<![\d.])(\d{1,2}(?:\.\d+)?)\s*-?\s*(?:minutes?|mins?|دقيقة|دقيقه|دقايق|دقائق)(?!\p{L})/gu;
/** "10 seconds shorter" is no length, but a change of it. */
const LENGTH_STEP =
  /\d\s*-?\s*(?:seconds?|secs?|s|minutes?|mins?)\.?\s+(?:shorter|longer)(?!\p{L})|(?:[أا]قصر|[أا]طول)\s+(?:ب\s*)?\d/u;
const NAMED_FORMAT = /(?<!\d)(?:9:16|16:9|1:1|4:5)(?!\d)/g;
const ENGLISH_COLOURS: ReadonlyMap<string, string> = new Map([
  ...Object.entries(COLOR_NAMES),
  ...Object.entries(COLOR_SYNONYMS).map(([word, name]) => [word, COLOR_NAMES[name]] as const),
]);
const ARABIC_COLOURS: ReadonlyMap<string, string> = new Map(
  Object.entries(AR_COLORS).map(([word, name]) => [word, COLOR_NAMES[name]]),
);
const ANY_COLOUR = `${WORD_START}${anyPhrase(ENGLISH_COLOURS.keys())}${WORD_END}`;
const ENGLISH_COLOUR = new RegExp(ANY_COLOUR, 'gu');
/** "Red to" in "change red to blue". */
const COLOUR_TO_REPLACE = new RegExp(String.raw`${ANY_COLOUR}\s+(?:in)?to\s+(?=${ANY_COLOUR})`, 'gu');
const ARABIC_COLOUR = new RegExp(anyPhrase(ARABIC_COLOURS.keys()), 'g');

const SHORTER_BY = 0.7;
const LONGER_BY = 1.4;
const USUAL_SEC = 45;
const TARGET_SEC = { least: 5, most: 600, leastWhenShortened: 10 };

export interface CurrentFrame {
  format: FormatId;
  target_sec: number;
}

export interface RestyleRoute {
  /** Whether the text asked for nothing else. */
  handled: boolean;
  style: StoryboardStyle;
  /** Only what changes. */
  meta: Partial<CurrentFrame>;
  /** Such as "preset:midnight". */
  changes: string[];
}

const toFive = (seconds: number) => Math.round(seconds / 5) * 5;

function askedLength(spoken: SpokenText, current: number): number | undefined {
  const isStep = spoken.says(LENGTH_STEP);
  const seconds = spoken.take(SECONDS_FIGURE)[0]?.[1];
  const minutes = spoken.take(MINUTES_FIGURE)[0]?.[1];
  const named = Math.round(60 * Number(minutes ?? 0) + Number(seconds ?? 0));
  const [isShorter, isLonger] = [spoken.has(SHORTER), spoken.has(LONGER)];
  const base = current || USUAL_SEC;
  const asked = isStep
    ? base + (isShorter ? -named : named)
    : named ||
      (isShorter
        ? Math.max(TARGET_SEC.leastWhenShortened, toFive(base * SHORTER_BY))
        : isLonger
          ? toFive(base * LONGER_BY)
          : undefined);
  return asked === undefined ? undefined : clamp(asked, TARGET_SEC.least, TARGET_SEC.most);
}

/** A format by its name wins over words such as "vertical". */
function askedFormat(spoken: SpokenText): FormatId | undefined {
  const named = spoken.take(NAMED_FORMAT).map(([format]) => parseFormat(format));
  const meant = FORMAT_WORDS.filter(([, words]) => spoken.has(words)).map(([format]) => format);
  return [...named, ...meant].find((format) => format !== null);
}

/** The colour that is named first. Longer names are looked for before those inside them. */
function askedColour(spoken: SpokenText): string | undefined {
  spoken.take(COLOUR_TO_REPLACE);
  const named = [
    ...spoken.take(ENGLISH_COLOUR).map((match) => ({ match, colours: ENGLISH_COLOURS })),
    ...spoken.take(ARABIC_COLOUR).map((match) => ({ match, colours: ARABIC_COLOURS })),
  ];
  const [first] = named.toSorted((one, other) => one.match.index - other.match.index);
  return first?.colours.get(first.match[0].replace(/\s+/g, ' '));
}

/** The looks to offer beside a new one: the one that was left, and the others that were offered. */
function rotated({ preset, alts }: StoryboardStyle, chosen: PresetId): PresetId[] {
  const others = new Set([...alts, preset, ...PRESET_IDS]);
  others.delete(chosen);
  return [...others].slice(0, 2);
}

/** The changes that were asked for, in the order in which they were first found. */
type AskedStyle = Partial<Pick<StoryboardStyle, 'preset' | 'mode' | 'seed' | 'alts'>>;

function askedStyle(spoken: SpokenText, style: StoryboardStyle): AskedStyle {
  const asked: AskedStyle = {};
  const choose = (preset: PresetId, mode = PRESET_DEFAULT_MODE[preset]) => {
    asked.preset = preset;
    asked.mode = mode;
    asked.alts = rotated(style, preset);
  };
  const others = [...style.alts, ...PRESET_IDS].filter((preset) => preset !== style.preset);
  if (spoken.has(OTHER_STYLE)) choose(others[0] ?? style.preset);
  else {
    const named = PRESET_WORDS.find(([, words]) => spoken.has(words));
    if (named) choose(named[0]);
  }

  const [isBlack, isWhite] = [spoken.has(BLACK), spoken.has(WHITE)];
  if (isBlack) {
    asked.seed = null;
    asked.mode = 'dark';
  } else if (isWhite) choose('clean_product', 'light');

  const colour = askedColour(spoken);
  if (colour && !isBlack) asked.seed = colour;
  if (spoken.has(DARK)) asked.mode = 'dark';
  else if (spoken.has(LIGHT)) asked.mode = 'light';
  return asked;
}

function isFiller(word: string): boolean {
  return (
    word.length === 1 ||
    EN_FILLER.has(word) ||
    AR_FILLER.has(word) ||
    AR_FILLER.has(word.replace(/^[وف]/, ''))
  );
}

export function routeRestyle(text: string, style: StoryboardStyle, current: CurrentFrame): RestyleRoute {
  const spoken = new SpokenText(westernDigits(text).toLowerCase().replaceAll('’', "'"));
  const target_sec = askedLength(spoken, current.target_sec);
  const format = askedFormat(spoken);
  const asked = askedStyle(spoken, style);
  if (spoken.isUntouched || !spoken.leftOver().every(isFiller))
    return { handled: false, style, meta: {}, changes: [] };

  // The looks on offer follow the others, and are not told.
  const { alts: _, ...told } = asked;
  const differing = Object.entries(told).filter(([name, value]) => Reflect.get(style, name) !== value);
  const meta: Partial<CurrentFrame> = {
    ...(format && format !== current.format && { format }),
    ...(target_sec && target_sec !== current.target_sec && { target_sec }),
  };
  return {
    handled: true,
    style: withLook(style, asked),
    meta,
    changes: [...differing, ...Object.entries(meta)].map(([name, value]) => `${name}:${value}`),
  };
}
