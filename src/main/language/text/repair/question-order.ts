// "Where you are going?" is "where are you going?", and "how much it costs?" is "how much does it cost?": many languages ask
// without turning the subject and its verb around.
import { IRREGULAR_VERBS } from '../words/irregular-verbs.ts';
import { PLAIN_VERBS } from '../words/plain-verbs.ts';
import { CLASS, hasClass, SUBJECT_PRONOUNS } from '../words/word-classes.ts';
import { plainOf } from './agreement.ts';
import { followsSentenceEnd, formOf, runsOn, type Token } from './tokens.ts';

const LONGEST_QUESTION = 10;
/** "How much", "what time", "which bus" */
const MOST_ASKED = 2;
const ASKS = /^(?:where|when|why|how|what|which)$/;
const TURNS = /^(?:is|are|was|were|am|can|could|will|would|should|isnt|arent|cant|dont|doesnt|didnt|wont)$/;
const BASE_OF_PAST = new Map(
  IRREGULAR_VERBS.flatMap(([base = '', past = '']) => (past === base ? [] : [[past, base] as const])),
);

/** Whether a question word opens the sentence right before the subject */
function isAskedFor(tokens: readonly Token[], subject: number): boolean {
  for (let at = subject - 1; at >= Math.max(0, subject - 1 - MOST_ASKED); at--) {
    const token = tokens[at];
    if (!token || !runsOn(token)) return false;
    if (ASKS.test(formOf(token))) return followsSentenceEnd(tokens[at - 1]);
    if (hasClass(token.text, CLASS.AUX | CLASS.PRON | CLASS.CONJ)) return false;
  }
  return false;
}

/** Whether the sentence goes on to its question mark without another verb: not "what you need is a break?" */
function endsAsQuestion(tokens: readonly Token[], verb: number): boolean {
  for (let at = verb; at < verb + LONGEST_QUESTION; at++) {
    const token = tokens[at];
    if (!token || (at > verb && token.text !== 'to' && hasClass(token.text, CLASS.AUX | CLASS.CONJ)))
      return false;
    if (!runsOn(token)) return token.after.startsWith('?');
  }
  return false;
}

/** The subject at `index` and the verb behind it as a question has them, or nothing where that is how they stand */
export function turnedAround(tokens: readonly Token[], index: number): [string, string] | undefined {
  const [subject, verb] = [tokens[index], tokens[index + 1]];
  if (!subject || !verb || !runsOn(subject) || !SUBJECT_PRONOUNS.has(formOf(subject))) return undefined;
  if (!isAskedFor(tokens, index) || !endsAsQuestion(tokens, index + 1)) return undefined;
  const form = formOf(verb);
  if (TURNS.test(form)) return [verb.text, subject.text];
  const past = BASE_OF_PAST.get(form);
  if (past) return [`did ${subject.text}`, past];
  const isOfOne = /^(?:he|she|it)$/.test(formOf(subject));
  const plain = isOfOne ? plainOf(form) : PLAIN_VERBS.has(form) ? form : undefined;
  return plain ? [`${isOfOne ? 'does' : 'do'} ${subject.text}`, plain] : undefined;
}
