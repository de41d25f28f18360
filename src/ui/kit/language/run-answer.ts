// A run's answer is the model's, in the user's own language. Where no model answered it is Dorvane's, and is looked up.
import type { Translate } from './phrase.ts';
import FAILURES from './run-failures.ar.ts';
import { takenApartBy } from '../../../shared/language/whole-sentences.ts';

const takeApart = takenApartBy(FAILURES);
const INVITATION = 'Tell me what to try differently and I will pick it up from here.';

export function runAnswer(answer: string, t: Translate): string {
  if (!answer.endsWith(` ${INVITATION}`)) return t(...takeApart(answer));
  const failure = answer.slice(0, -INVITATION.length - 1);
  const said = t(...takeApart(failure));
  return said === failure ? answer : `${said} ${t(INVITATION)}`;
}
