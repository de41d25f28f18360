// Reads how long from now something is to happen: "in 10 minutes", "an hour and a half from now".
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '../../basics/time.ts';
import { NUMBERS_BELOW_HUNDRED, spokenNumber } from '../../language/english-numbers.ts';
import { anyPhrase } from '../../text/word-sets.ts';
import { SPACE_OR_HYPHEN, whole } from './pieces.ts';

const UNIT_MS = new Map(
  Object.entries({
    second: SECOND_MS,
    sec: SECOND_MS,
    minute: MINUTE_MS,
    min: MINUTE_MS,
    hour: HOUR_MS,
    hr: HOUR_MS,
    day: DAY_MS,
    week: 7 * DAY_MS,
    fortnight: 14 * DAY_MS,
  }),
);
const UNIT_MONTHS = new Map([
  ['month', 1],
  ['year', 12],
]);
export const UNIT = `(?:${[...UNIT_MS.keys(), ...UNIT_MONTHS.keys()].join('|')})s?`;

const FEW = new Map(Object.entries({ a: 1, an: 1, 'a couple': 2, 'a couple of': 2, 'a few': 3 }));
const COUNT_WORD = anyPhrase([...FEW.keys(), ...NUMBERS_BELOW_HUNDRED.keys()], SPACE_OR_HYPHEN);
const MINUTES_WORD = anyPhrase([...NUMBERS_BELOW_HUNDRED.keys()].slice(1), SPACE_OR_HYPHEN);
const PARTS = new Map([
  ['half', 0.5],
  ['quarter', 0.25],
  ['three quarters', 0.75],
]);

/** "Half an hour", "three quarters of an hour" */
const PART_OF_HOUR = `(?:an? )?(?<part>${anyPhrase(PARTS.keys())})(?: of)?(?: an?)? hour`;
/** "20 minutes", "two and a half hours" */
const COUNTED = String.raw`(?<count>${COUNT_WORD}|\d{1,4}(?:\.\d)?)(?<half> and a half)? (?<unit>${UNIT})`;
/** "An hour and a half" */
const AND_A_PART = '(?: and)? a (?<more>half|quarter)(?! (?:an?|of) )';
/** "1 hour and 20 minutes" */
const AND_MINUTES = String.raw`(?: and)? (?<minutes>\d{1,2}|${MINUTES_WORD}) min(?:ute)?s?`;
const AMOUNT = `(?:${PART_OF_HOUR}|${COUNTED}(?:${AND_A_PART}|${AND_MINUTES})?)`;

const FROM_NOW = [whole(`in ${AMOUNT}(?: from now)?`), whole(`${AMOUNT} from now`)];
const FOR_A_WHILE = whole(`for ${AMOUNT}`);

/** A month from now is the same day of the next one. */
function laterBy(count: number, unit: string, now: number): number {
  const months = UNIT_MONTHS.get(unit);
  if (months) return new Date(now).setMonth(new Date(now).getMonth() + Math.round(count * months));
  return now + count * (UNIT_MS.get(unit) ?? 0);
}

/** With `soonest`, "for 10 minutes" counts too. */
export function inAWhile(text: string, now: number, soonest: boolean): { at: number; phrase: string } | null {
  const forms = soonest ? [...FROM_NOW, FOR_A_WHILE] : FROM_NOW;
  const match = forms.map((form) => form.exec(text)).find(Boolean);
  if (!match) return null;
  const { part, count = '', half, unit = 'hour', more = '', minutes = '0' } = match.groups ?? {};
  const counted = (FEW.get(count) ?? spokenNumber(count)) + (half ? 0.5 : 0) + (PARTS.get(more) ?? 0);
  const amount = part ? (PARTS.get(part) ?? 0) : counted;
  const at = laterBy(amount, unit.replace(/s$/, ''), now) + spokenNumber(minutes) * MINUTE_MS;
  return { at, phrase: match[0] };
}
