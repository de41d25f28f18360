// Whether a noun speaks of one thing or of several. Told by how often its other form is written: "gas" and "lens" are no
// several of anything. Where that is not beyond doubt, it is neither.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isNumberWord } from '../tidy/repeats.ts';
import { DESCRIBING_WORDS } from '../words/describing-words.ts';
import { frequencyRank, UNRANKED } from '../words/frequency.ts';
import { isPast } from '../words/irregular-verbs.ts';
import { isClosedClass } from '../words/word-classes.ts';

const SURELY_SEVERAL = wordSet('children people men women police parents kids');
/** They end like several, and are one, or either. */
const ONE_LIKE_SEVERAL = wordSet('news series species means maths headquarters communications others');
/** Of these there are never several. */
const NEVER_SEVERAL = wordSet(
  'information advice furniture equipment homework luggage baggage knowledge feedback software hardware',
);
const SURELY_ONE = wordSet('child man woman person patient');
/** One word that many take for several: "the team have won", "a lot are late", "the rich have". */
const GROUPS = wordSet(`
  team staff family group crew squad gang panel cast youth population army audience jury band class club crowd public
  press media company committee council government department management party bank school lot couple number pair rest
  half handful dozen variety range rich blind hundred thousand million billion majority minority total bunch set kind
  sort type star fish deer sheep dice aircraft data day night morning afternoon evening week weekend month year time`);
/** "Documents" beside "document". "Gas", "lens" and "canvas" are far more common than what they would be several of. */
const RARER_THAN_SEVERAL = 4;
/** "Kitchens" beside "kitchen". What has no such form, or hardly one, cannot be counted: "firsts", "deads". */
const RARER_THAN_ONE = 20;

const singularsOf = (noun: string) =>
  [noun.slice(0, -1), noun.replace(/es$/, ''), noun.replace(/ies$/, 'y')].filter((form) => form !== noun);
const pluralsOf = (noun: string) =>
  [`${noun}s`, `${noun}es`, noun.replace(/y$/, 'ies')].filter((form) => form !== noun);
const mostCommon = (forms: readonly string[]) =>
  forms.toSorted((one, other) => frequencyRank(one) - frequencyRank(other))[0] ?? '';

const IRREGULAR = new Map([
  ['child', 'children'],
  ['person', 'people'],
  ['man', 'men'],
  ['woman', 'women'],
]);
const ONE_OF_IRREGULAR = new Map(Array.from(IRREGULAR, ([one, several]) => [several, one]));

export const singularOf = (noun: string) => ONE_OF_IRREGULAR.get(noun) ?? mostCommon(singularsOf(noun));
export const pluralOf = (noun: string) => IRREGULAR.get(noun) ?? mostCommon(pluralsOf(noun));

/** `written` tells a name by its capital. */
export function isSeveral(noun: string, written = ''): boolean {
  if (SURELY_SEVERAL.has(noun)) return true;
  const isNoun = /[^sui]s$/.test(noun) && !noun.endsWith('ics') && !isClosedClass(noun);
  if (!isNoun || ONE_LIKE_SEVERAL.has(noun) || /^\p{Lu}/u.test(written)) return false;
  const rank = frequencyRank(mostCommon(singularsOf(noun).filter((one) => one.length > 2)));
  return rank !== UNRANKED && rank < RARER_THAN_SEVERAL * frequencyRank(noun);
}

export function isOne(noun: string): boolean {
  if (SURELY_ONE.has(noun) || NEVER_SEVERAL.has(noun)) return true;
  const isNoun = noun.length > 2 && !/(?:[^su]s|ing|ed)$/.test(noun) && !isClosedClass(noun);
  const isOther = isNumberWord(noun) || isPast(noun) || GROUPS.has(noun) || DESCRIBING_WORDS.has(noun);
  if (!isNoun || isOther) return false;
  const several = frequencyRank(mostCommon(pluralsOf(noun)));
  return several !== UNRANKED && several < RARER_THAN_ONE * (frequencyRank(noun) + 1);
}
