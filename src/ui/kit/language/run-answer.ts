// A run's answer is the model's, in the user's own language. Where no model answered it is Dorvane's, and is looked up.
import type { Translate } from './phrase.ts';
import FAILURES from './run-failures.ar.ts';
import { takenApartBy } from '../../../shared/language/whole-sentences.ts';

const takeApart = takenApartBy(FAILURES);
const INVITATION = 'Tell me what to try differently and I will pick it up from here.';

/** The model's own words are never looked up, or an answer such as "Tomorrow" would be. */
function translated(sentence: string, t: Translate): string | undefined {
  const [text, values] = takeApart(sentence);
  return Object.hasOwn(FAILURES, text) ? t(text, values) : undefined;
}

export function runAnswer(answer: string, t: Translate): string {
  if (!answer.endsWith(` ${INVITATION}`)) return translated(answer, t) ?? answer;
  const failure = translated(answer.slice(0, -INVITATION.length - 1), t);
  return failure ? `${failure} ${t(INVITATION)}` : answer;
}
