// Keeps together what is read as one. Between Arabic words the telephone number "0100 555 0142" would read "0142 555
// 0100", and no line may end within "5 January", "20 km" or "كانون الثاني".
import { ARABIC_MONTHS, HIJRI_MONTHS } from '../../../shared/language/arabic-months.ts';
import type { SlotValue, SlotValues } from '../../../shared/video/scenes/slots.ts';

const GROUP = String.raw`\p{Nd}[\p{Nd}().\/-]*`;
const GROUPS = new RegExp(String.raw`[+(]*${GROUP}(?:[ \u00A0][+(]*${GROUP})+`, 'gu');
/** Fewer figures may be two numbers that follow each other. */
const LEAST_FIGURES = 7;
const FIGURE = /\p{Nd}/gu;
/** Whatever stands between them has a direction of its own. */
const [FROM_LEFT, TO_RIGHT] = ['\u2066', '\u2069'];
const UNBROKEN = '\u00A0';

/** The months of two words, in whichever spelling. */
const LONG_MONTHS = new RegExp(
  [...ARABIC_MONTHS, ...HIJRI_MONTHS]
    .flat()
    .filter((name) => name.includes(' '))
    .map((name) =>
      name
        .replaceAll('ا', '[اأإآ]')
        .replace(/ه$/, '[هة]')
        .replace(/ي(?= |$)/g, '[يى]'),
    )
    .join('|'),
  'gu',
);
/** With longer words, a line would be left half empty. */
const SHORT_WORD = String.raw`\p{L}[^ ]{0,13}`;
const NUMBER = String.raw`[^\s\p{L}]*\p{Nd}[^\s\p{L}]*`;
/** Or with letters behind it: "16th", "7pm". */
const FIGURED = String.raw`[^\s\p{L}]*\p{Nd}\S*`;
const ORDINAL = String.raw`\p{Nd}+(?:st|nd|rd|th)(?!\p{L})`;

/** With these the sentence goes on, so they are not what a number counts: "30 doesn't". */
const GRAMMAR = [
  'of|in|on|at|by|to|for|from|with|as|than|and|or|but|if|so|not|who|that|which|we|you|he|she|it|they',
  "(?:is|are|was|were|has|have|had|do|does|did|ca|could|wo|would|should)(?:n['’]t)?|can|will|might|must",
  'في|من|على|إلى|الى|عن|مع|هو|هي|هم|كان|كانت|لا|لم|لن|ليست?|مش',
].join('|');
/** A number belongs to what it counts, unless it has its unit: "£40", "3%". */
const COUNTED = new RegExp(
  String.raw`(?<=(?:^| )(?!\S*[\p{Sc}%٪])(?:${NUMBER}|${ORDINAL}))(?<![.,:;،؛]) (?!(?:${GRAMMAR})[^\p{L}]*(?: |$))(?=${SHORT_WORD}(?: |$))`,
  'giu',
);
/** Or to the one before, where nothing follows: "at 7", but not "Half day: £30". */
const LAST = new RegExp(String.raw`(?<=(?:^| )\p{L}\S{0,13})(?<!:) (?=${FIGURED}(?:$|(?<=[.,:;،؛]) ))`, 'gu');
/** A day's short name belongs to its date: "Sat 30 Jan". */
const SHORT_DAY = /(?<=(?:^| )(?:mon|tues?|wed|thu(?:rs?)?|fri|sat|sun)\.?) (?=\d)/gi;
/** The hour belongs to its word: "الساعة ٦". */
const THE_HOUR = new RegExp(String.raw`(?<=(?:^| )\p{L}{0,2}الساع[ةه]) (?=${FIGURED}(?:\s|$))`, 'gu');
/** A line that ends so looks torn: "£950 a". */
const ONE_LETTER = /(?<=(?:^|[ \u00A0])\p{L}) /gu;
/** "St Mary's", "Dr. Aziz". */
const TITLE = /(?<=(?:^|[ \u00A0])(?:St|Dr|Mrs?|Ms|Prof)\.?) (?=\p{Lu})/gu;
const THE_FIRST = new RegExp(String.raw`(?<=(?:^| )the) (?=${ORDINAL})`, 'giu');
/** "2 to 5", "10–12", "3 for 2", "٥ إلى ٧": half of it says something else. */
const SPAN = new RegExp(
  String.raw`(?<=(?:^|\s)${FIGURED})\s(to|till|until|and|or|of|in|for|by|x|[–×-]|[إا]لى|لـ?|حتى|أو)\s(?=${FIGURED}(?:\s|$))`,
  'giu',
);

/** Unless nothing would be left at which a line may end. */
function withWholeMeasures(text: string): string {
  const whole = text
    .replace(LONG_MONTHS, (month) => month.replace(' ', UNBROKEN))
    .replace(COUNTED, UNBROKEN)
    .replace(SPAN, `${UNBROKEN}$1${UNBROKEN}`)
    .replace(LAST, UNBROKEN)
    .replace(SHORT_DAY, UNBROKEN)
    .replace(THE_HOUR, UNBROKEN)
    .replace(THE_FIRST, UNBROKEN)
    .replace(TITLE, UNBROKEN)
    .replace(ONE_LETTER, UNBROKEN);
  return whole.includes(' ') ? whole : text;
}

function inOneLine(line: string): string {
  const whole = line.replace(GROUPS, (number) =>
    (number.match(FIGURE)?.length ?? 0) < LEAST_FIGURES
      ? number
      : FROM_LEFT + number.replace(/\s/g, UNBROKEN) + TO_RIGHT,
  );
  return withWholeMeasures(whole);
}

export const withWholeNumbers = (text: string) => text.split('\n').map(inOneLine).join('\n');

function inValue(value: SlotValue, change: (text: string) => string): SlotValue {
  if (typeof value === 'string') return change(value);
  if (typeof value === 'number') return value;
  return Array.isArray(value) ? value.map((item) => inValue(item, change)) : inSlots(value, change);
}

/** Changes all texts of a scene. */
export function inSlots(slots: SlotValues, change: (text: string) => string): SlotValues {
  return Object.fromEntries(Object.entries(slots).map(([name, value]) => [name, inValue(value, change)]));
}
