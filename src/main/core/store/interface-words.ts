// For the sentences that the program itself puts in front of the user from here, rather than from a page.
import { fillPlaceholders, takenApartBy } from '../../../shared/language/whole-sentences.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { getSettings } from './settings.ts';

/** Puts a sentence into the language of the interface. One without a row of its own stays as it is. */
export function wordedBy(arabic: Readonly<Record<string, string>>): (sentence: string) => string {
  const takeApart = takenApartBy(arabic);
  return (sentence) => {
    if (uiLanguageOf(getSettings()) !== 'ar') return sentence;
    const [text, values] = takeApart(sentence);
    return fillPlaceholders(arabic[text] ?? text, values);
  };
}
