// A text as the units in which an answer is compared with what was said: "can't" is "can" and "not", and a number is its
// value, however it was written.
import { opensSentence } from '../../../../../shared/text/sentences.ts';
import { withoutAccents } from '../../../../../shared/text/letters.ts';
import { timeWords } from '../../../../../shared/times/words/lexicon.ts';
import type { SaidWord } from '../../../../../shared/times/words/said-words.ts';
import { SHORT_FORMS } from '../polish-checks.ts';
import { dateNameAt, LARGE_NUMBERS, mayOpenNumber, numberAt } from './numbers.ts';

export interface Unit {
  /** What it is compared by. */
  key: string;
  /** The digits of a number, else empty. */
  digits: string;
  isDate: boolean;
  negates: boolean;
  /** It has a capital that no sentence gave it. */
  isName: boolean;
  /** The letters of the written word that it stands in, from which it cannot be taken apart. */
  letters: string;
  start: number;
  end: number;
  /** What stands before it. */
  pause: 'none' | 'comma' | 'stop';
  /** It stands behind the marker of a list: "- ", "- [ ] ", "1. " */
  opensItem: boolean;
}

/** A text with its units. */
export interface Passage {
  text: string;
  units: readonly Unit[];
}

/** As a keyboard without an apostrophe writes them, in short, or run together by the tongue. */
const LONG_FORMS = new Map([
  ...SHORT_FORMS,
  ...Object.entries({
    cannot: 'can not',
    dont: 'do not',
    cant: 'can not',
    wont: 'will not',
    didnt: 'did not',
    doesnt: 'does not',
    isnt: 'is not',
    arent: 'are not',
    wasnt: 'was not',
    werent: 'were not',
    couldnt: 'could not',
    wouldnt: 'would not',
    shouldnt: 'should not',
    havent: 'have not',
    hasnt: 'has not',
    hadnt: 'had not',
    im: 'i am',
    ive: 'i have',
    youre: 'you are',
    theyre: 'they are',
    thats: 'that is',
    whats: 'what is',
    gonna: 'going to',
    wanna: 'want to',
    gotta: 'got to',
    dunno: 'do not know',
    kinda: 'kind of',
    "let's": 'let us',
    lets: 'let us',
    ok: 'okay',
    k: 'okay',
    yep: 'yeah',
    yup: 'yeah',
    thx: 'thanks',
    pls: 'please',
    u: 'you',
    cause: 'because',
    dr: 'doctor',
    mr: 'mister',
    prof: 'professor',
    mg: 'milligrams',
    kg: 'kilograms',
    kilos: 'kilograms',
    km: 'kilometres',
    cm: 'centimetres',
    ml: 'millilitres',
    hrs: 'hours',
    mins: 'minutes',
    secs: 'seconds',
    g: 'grams',
    tsp: 'teaspoon',
    tbsp: 'tablespoon',
    oz: 'ounces',
    lb: 'pounds',
    idk: 'i do not know',
    omg: 'oh my god',
    etc: 'et cetera',
    بالميه: 'percent',
    بالمئه: 'percent',
    الميه: 'percent',
    المئه: 'percent',
  }),
]);
const ENDINGS: readonly (readonly [RegExp, string])[] = [
  [/^و(مفيش|مافيش|مش|ليس|لن|لم)$/, 'و $1'],
  [/^can't$/, 'can not'],
  [/^won't$/, 'will not'],
  [/^(\w+)n't$/, '$1 not'],
  [/^(it|he|she|that|there|what|who|here|where|how)'s$/, '$1 is'],
  [/^(\w+)'m$/, '$1 am'],
  [/^(\w+)'re$/, '$1 are'],
  [/^(\w+)'ve$/, '$1 have'],
  [/^(\w+)'ll$/, '$1 will'],
  [/^(\w+)'d$/, '$1 would'],
];
/** Beside a number, whose word they are a part of. */
const SIGNS = new Map(
  Object.entries({ $: 'dollars', '£': 'pounds', '€': 'euros', '%': 'percent', '°': 'degrees' }),
);
/** "25°C" */
const DEGREES_OF = new Map(Object.entries({ C: 'celsius', F: 'fahrenheit' }));
const MINUS = /(?:^|\s)[-−]$/;

const NEGATIONS = new Set(
  `not no never nothing nobody none neither nor without مش مو ما لا لم لن ليس ليست مفيش مافيش بلاش ولا بدون غير`.split(
    ' ',
  ),
);
/** "معرفش", "مقدرتش" */
const NEGATED_VERB = /^م\p{L}{2,}ش$/u;

/** Nothing parts these from the word before them: "5pm", "twenty-five", "example.com". */
const INSIDE_WORD = /^[-'’./:@_+&]?$/;
const STOP = /[.!?؟…\n]/;
const COMMA = /[,،;؛:–—]/;
const MARKER = /(?:^|\n)\s*(?:[-•*]|\d{1,2}[.)]) (?:\[ \] )?$/;
const LONGEST_MARKER = 12;
/** The control characters around a placeholder go with it. */
const [PLACEHOLDER_START, PLACEHOLDER_END] = ['\u0002', '\u0003'];

function partsOf(word: string): string[] {
  const long =
    LONG_FORMS.get(word) ?? ENDINGS.reduce((text, [ending, parts]) => text.replace(ending, parts), word);
  return long.split(' ').map((part) => withoutAccents(part).replaceAll("'", ''));
}

/** "2,500" is one number. */
function withThousandsJoined(words: readonly SaidWord[]): SaidWord[] {
  const joined: SaidWord[] = [];
  for (const word of words) {
    const last = joined.at(-1);
    const goesOn = last && word.marks === ',' && word.start === last.end + 1 && /^\d{3}$/.test(word.text);
    if (goesOn && /^\d+$/.test(last.text)) {
      joined[joined.length - 1] = { ...last, text: last.text + word.text, end: word.end };
    } else {
      joined.push(word);
    }
  }
  return joined;
}

interface Place {
  start: number;
  end: number;
}

/** Where the written word around each piece begins and ends. */
function writtenWords(text: string, words: readonly SaidWord[]): Place[] {
  const places: Place[] = [];
  for (const { start, end } of words) {
    const last = places.at(-1);
    const isInside = last && INSIDE_WORD.test(text.slice(last.end, start));
    const place = isInside ? last : { start, end };
    place.end = end;
    if (text[start - 1] === PLACEHOLDER_START) place.start = start - 1;
    if (text[end] === PLACEHOLDER_END) place.end = end + 1;
    places.push(place);
  }
  return places;
}

function pauseBefore(text: string, from: number, to: number): Unit['pause'] {
  const marks = text.slice(from, to);
  if (STOP.test(marks) && opensSentence(text, to)) return 'stop';
  return COMMA.test(marks) ? 'comma' : 'none';
}

interface ReadKeys {
  keys: string[];
  kind: 'number' | 'date' | 'word';
  /** The index of the word behind it. */
  next: number;
}

function keysAt(text: string, words: readonly SaidWord[], places: readonly Place[], at: number): ReadKeys {
  const place = places[at];
  if (place && text.charAt(place.start) === PLACEHOLDER_START) {
    const next = places.lastIndexOf(place) + 1;
    return { keys: [text.slice(place.start, place.end)], kind: 'word', next };
  }
  const word = words[at];
  if (!word || !mayOpenNumber(word)) return { keys: partsOf(word?.text ?? ''), kind: 'word', next: at + 1 };
  // «الاتنين» is a day before it is an hour.
  const date = dateNameAt(words, at);
  if (date) return { keys: [date.value], kind: 'date', next: date.next };
  const number = numberAt(words, at);
  if (number) return { keys: [number.value], kind: 'number', next: number.next };
  return { keys: partsOf(word.text), kind: 'word', next: at + 1 };
}

function lettersOf(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}]/gu, '');
}

export function unitsOf(text: string): Unit[] {
  const words = withThousandsJoined(timeWords(text, LARGE_NUMBERS));
  const places = writtenWords(text, words);
  const units: Unit[] = [];
  for (let at = 0; at < words.length;) {
    const { keys, kind, next } = keysAt(text, words, places, at);
    const digits = kind === 'number' ? keys[0] : undefined;
    let behind = next;
    let { start = 0 } = places[at] ?? {};
    let { end = 0 } = places[next - 1] ?? {};
    // "Wh- we'll need": a word that broke off
    const isBrokenOff = kind === 'word' && /^-\s/.test(text.slice(end, end + 2));
    if (isBrokenOff) {
      at = next;
      continue;
    }
    const last = units.at(-1);
    const pause = last?.end === end ? 'none' : pauseBefore(text, last?.end ?? 0, start);
    const isName = last !== undefined && pause !== 'stop' && /^\p{Lu}\p{Ll}/u.test(text.slice(start, end));
    if (kind === 'number') {
      const [before, after] = [SIGNS.get(text.charAt(start - 1)), SIGNS.get(text.charAt(end))];
      if (before) start--;
      if (after) end++;
      const scale = after === 'degrees' ? DEGREES_OF.get(text.charAt(end)) : undefined;
      if (scale) [end, behind] = [end + 1, behind + 1];
      keys.push(...[before, after, scale].filter((sign) => sign !== undefined));
      if (MINUS.test(text.slice(Math.max(0, start - 2), start))) {
        start--;
        keys.unshift('minus');
      }
    }
    const letters = lettersOf(text.slice(start, end));
    const opensItem = MARKER.test(text.slice(Math.max(0, start - LONGEST_MARKER), start));
    for (const [place, key] of keys.entries()) {
      units.push({
        key,
        digits: key === digits ? key : '',
        isDate: kind === 'date',
        negates: NEGATIONS.has(key) || NEGATED_VERB.test(key),
        isName,
        letters,
        start,
        end,
        pause: place === 0 ? pause : 'none',
        opensItem: place === 0 && opensItem,
      });
    }
    at = behind;
  }
  return units;
}

/** "1½" is "1 1/2": a sign that is no word would stay behind when its number is put back. */
const FRACTIONS = new Map(Object.entries({ '½': '1/2', '¼': '1/4', '¾': '3/4' }));

export function passageOf(written: string): Passage {
  const text = written.replace(
    /(\d?)([½¼¾])/g,
    (_, whole: string, part: string) => `${whole && `${whole} `}${FRACTIONS.get(part)}`,
  );
  return { text, units: unitsOf(text) };
}
