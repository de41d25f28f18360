// A verb that does not fit its subject, where the grammar checker misses it: "there is many people", "everyone have",
// "she doesn't likes". Only subjects whose number is beyond doubt are looked at.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { frequencyRank } from '../words/frequency.ts';
import type { Surroundings } from './clause.ts';

const SINGULAR = new Map([
  ['have', 'has'],
  ['dont', "doesn't"],
  ['are', 'is'],
  ['were', 'was'],
  ['arent', "isn't"],
  ['werent', "wasn't"],
]);
const PLURAL = new Map([
  ['is', 'are'],
  ['was', 'were'],
  ['has', 'have'],
  ['doesnt', "don't"],
  ['isnt', "aren't"],
  ['wasnt', "weren't"],
]);

const EVERYONE = wordSet('everyone everybody someone somebody anyone anybody nobody');
/** One person, whatever else the word can mean. */
const PERSON = wordSet(`
  brother sister mother father mom mum dad son daughter wife husband uncle aunt cousin boss manager teacher doctor
  nurse friend neighbour neighbor colleague client customer patient lawyer boyfriend girlfriend`);
const OWNER = wordSet('my your his her our their the');
const MANY = wordSet('many several two three four five six seven eight nine ten');
const HELPERS = wordSet('doesnt didnt dont cant couldnt wont wouldnt');
const NEVER_A_VERB = wordSet(
  'always sometimes perhaps yes news does has is was this its as us less unless across',
);

/** Whether nothing before the subject can change its verb, as "let everyone have" and "does my brother have" do. */
function opensClause(words: readonly string[]): boolean {
  const [before = ''] = words;
  // "Tom and everyone have": there "and" joins two subjects.
  return (
    before === '' ||
    (words.length === 1 && /^(?:and|or)$/.test(before)) ||
    /^(?:that|because|when|but|so|think|hope|now|today)$/.test(before)
  );
}

/** "Likes" after "doesn't": the verb without its ending. */
function bareVerb(form: string): string | undefined {
  if (!/[^su]s$/.test(form) || NEVER_A_VERB.has(form)) return undefined;
  const [short, long] = [form.replace(/ies$/, 'y').replace(/s$/, ''), form.replace(/es$/, '')];
  return /(?:[sxz]|[cs]h|o)es$/.test(form) ? long : short;
}

/** Most words need no further look. */
export function mayDisagree(form: string): boolean {
  return SINGULAR.has(form) || form.endsWith('s') || PLURAL.has(form);
}

/** The verb as its subject asks for it, given its normalised form. */
export function agreeingVerb(form: string, { before, after }: Surroundings): string | undefined {
  const [subject = '', ...others] = before;
  const [owner = '', ...earlier] = others;
  if (subject === 'there' && opensClause(others) && MANY.has(after[0] ?? '') && !/^an?$/.test(after[1] ?? ''))
    return /^(?:is|was|isnt|wasnt)$/.test(form) ? PLURAL.get(form) : undefined;
  if (EVERYONE.has(subject) && opensClause(others)) return SINGULAR.get(form);
  if (PERSON.has(subject) && OWNER.has(owner) && opensClause(earlier)) return SINGULAR.get(form);
  if (subject === 'people' && opensClause(others)) return PLURAL.get(form);
  if (!HELPERS.has(subject)) return undefined;
  const verb = bareVerb(form);
  return verb && frequencyRank(verb) < frequencyRank(form) ? verb : undefined;
}
