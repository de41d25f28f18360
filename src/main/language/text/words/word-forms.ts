// Tells English verbs and adjectives by their other forms: "type" has "typing" and "big" has "biggest", while "dinner"
// has nothing of the kind.
import { frequencyRank, UNRANKED } from './frequency.ts';
import { normalizeToken } from './normalize.ts';
import { CLASS, hasClass, isClosedClass } from './word-classes.ts';

/** "Homing" and "partying" are this much rarer than "home" and "party", which are hardly ever verbs. */
const RARE_AS_A_VERB = 21;

function ingForms(verb: string): string[] {
  const stem = verb.replace(/(?<=[^aeiou])e$/, '').replace(/ie$/, 'y');
  return [`${stem}ing`, `${verb}${verb.at(-1)}ing`];
}

/** "Goes", "tries" */
export function thirdPerson(verb: string): string {
  if (/[^aeiou]y$/.test(verb)) return `${verb.slice(0, -1)}ies`;
  return verb + (/(?:[sxzo]|[cs]h)$/.test(verb) ? 'es' : 's');
}

/** Whether a word is often used as a verb in this form. Also for "be", "have" and "do". */
export function canBeVerb(word: string): boolean {
  const form = normalizeToken(word);
  if (form.length < 2) return false;
  if (isClosedClass(form)) return hasClass(form, CLASS.VERB);
  const rank = frequencyRank(form);
  return rank !== UNRANKED && Math.min(...ingForms(form).map(frequencyRank)) < (rank + 1) * RARE_AS_A_VERB;
}

/** Whether a word is an adjective and hardly a noun: "big", "huge", "enormous". */
export function canBeAdjective(word: string): boolean {
  const form = normalizeToken(word);
  if (form.length > 3 && hasClass(form, CLASS.ADJ) && !hasClass(form, CLASS.NOUN)) return true;
  const stem = form.replace(/e$/, '').replace(/y$/, 'i');
  return [`${stem}est`, `${form}${form.at(-1)}est`].some(
    (superlative) => frequencyRank(superlative) !== UNRANKED,
  );
}

/** "Taller", "best" */
export function isCompared(word: string): boolean {
  const form = normalizeToken(word);
  const [, stem] = /^(.{2,})(?:er|est)$/.exec(form) ?? [];
  if (!stem || form === 'better') return /^(?:better|worse|best|worst)$/.test(form);
  return [`${stem}er`, `${stem}est`].every((other) => frequencyRank(other) !== UNRANKED);
}
