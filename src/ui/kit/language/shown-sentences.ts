// Puts a whole sentence of the main process into the user's language, with the reason that it gives.
import { type Sayable, takenApartBy } from '../../../shared/language/whole-sentences.ts';
import type { ArabicRows, Translate } from './phrase.ts';

export type ShowSentence = (sentence: Sayable, t: Translate) => string;

/** What stands for `{reason}` is a sentence itself. All else that was put in is a name or a number, and stays as it is. */
export function shownBy(rows: ArabicRows): ShowSentence {
  const takeApart = takenApartBy(rows);
  const show: ShowSentence = (sentence, t) => {
    if (typeof sentence !== 'string') return t(sentence);
    const [text, values] = takeApart(sentence);
    const reason = values?.reason;
    return t(text, reason === undefined ? values : { ...values, reason: show(String(reason), t) });
  };
  return show;
}
