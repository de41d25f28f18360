// Tells verbs from other English words by how they are used: "type" has "typing", and "dinner" has nothing of the kind.
import { frequencyRank, UNRANKED } from './frequency.ts';
import { normalizeToken } from './normalize.ts';
import { CLASS, hasClass, isClosedClass } from './word-classes.ts';

/** "Homing" and "partying" are this much rarer than "home" and "party", which are hardly ever verbs. */
const RARE_AS_A_VERB = 21;

function ingForms(verb: string): string[] {
  const stem = verb.replace(/(?<=[^aeiou])e$/, '').replace(/ie$/, 'y');
  return [`${stem}ing`, `${verb}${verb.at(-1)}ing`];
}

/** Whether a word is often used as a verb in this form. Also for "be", "have" and "do". */
export function canBeVerb(word: string): boolean {
  const form = normalizeToken(word);
  if (form.length < 2 || isClosedClass(form)) return hasClass(form, CLASS.VERB);
  const rank = frequencyRank(form);
  return rank !== UNRANKED && Math.min(...ingForms(form).map(frequencyRank)) < (rank + 1) * RARE_AS_A_VERB;
}
