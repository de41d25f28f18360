// A sentence of the main process as a page shows it: in plain words, where it was written for the log or the agent, and
// in the user's language.
import { upperFirst } from '../../../shared/text/strings.ts';
import type { Translate } from './phrase.ts';
import { takenApartBy } from '../../../shared/language/whole-sentences.ts';

export type ShowSentence = (sentence: string, t: Translate) => string;

/**
 * By what the main process says, the phrase to show. What stands for `{reason}` is a sentence itself, and shown in the
 * same way; all else that was put in stays as it is, being a name or a number.
 */
export function shownBy(phrases: Readonly<Record<string, string>>): ShowSentence {
  const takeApart = takenApartBy(phrases);
  const show: ShowSentence = (sentence, t) => {
    const [said, values] = takeApart(sentence);
    const shown = Object.hasOwn(phrases, said) ? phrases[said] : undefined;
    if (shown === undefined) return t(sentence);
    const reason = values?.reason;
    return t(shown, { ...values, ...(reason !== undefined && { reason: show(String(reason), t) }) });
  };
  return (sentence, t) => upperFirst(show(sentence, t));
}
