// The polite and hesitant words around a spoken request, which say nothing about what is asked.
import { countWords } from '../../../../shared/text/letters.ts';
import { either, blankOut, wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const OPENER = either(
  'um+|uh+|er+|hey|ok|okay|so|now|please|just|kindly|quickly|(?:can|could|would|will) you',
  "i (?:want|need) you to|i'?d like you to|let'?s|go ahead and|dorvane",
);
const CLOSER = either('please|now|for me|thanks|thank you|mate|buddy');
const LEADING_FILLERS = new RegExp(String.raw`^(?:${OPENER}\b[\s,]*){1,4}`, 'i');
const TRAILING_FILLER = new RegExp(String.raw`(?<![\s,])[\s,]+${CLOSER}[.!]?$`, 'i');

const FILLER = wholeWords(
  'you know(?: what i mean)?|i (?:mean|think|guess)|(?:kind|sort) of|or something(?: like that)?|or whatever',
  'like|just|okay|ok|yeah|yes|um+|uh+|erm|hmm+|so|well|right',
  'basically|actually|literally|really|anyway|please|you see',
);

/** "Please, could you open Spotify for me." becomes "open Spotify". */
export function tidyRequest(text: string): string {
  return collapseSpaces(text.trim().replace(LEADING_FILLERS, '').replace(TRAILING_FILLER, ''));
}

/** How many words are left without the fillers of speech. */
export function meaningfulWords(text: string): number {
  return countWords(blankOut(text, FILLER));
}
