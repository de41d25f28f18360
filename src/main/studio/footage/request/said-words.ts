// The phrases that a request cuts: Cut "as I said", and the part where he says "thank you".
import { splitWords } from '../../../../shared/text/strings.ts';
import { isHesitation } from '../../../../shared/video/footage/hesitations.ts';

const VERB = '(?:cut|remove|delete|drop|lose|take out)|(?:شيل|[اإ]حذف|[اإ]مسح|قص|[اإ]قطع|[اأ]زل)ي?';
/** After these, the quote is a moment, or something that is shown. */
const OTHER =
  'before|until|till|after|from|to|between|and|then|but|card|title|caption|name|قبل|بعد|لحد|من|لغاية|حتى';
/** From the verb up to the quote. */
const CUTTING = new RegExp(
  String.raw`(?<!\p{L})(?:${VERB})(?:\s+(?!(?:${OTHER})(?!\p{L}))[\p{L}'’]+){0,8}[\s:]*$`,
  'iu',
);
/** Between a quote and the next one, which then has the same verb. */
const JOINT = /^[\s.,،;؛]*(?:(?:and|or|then|also|as well as|و)\s*)*$/iu;

/** «um» and "uhs" are cut wherever they are said. */
const isFillers = (quote: string) =>
  splitWords(quote).every((word) => isHesitation(word) || isHesitation(word.replace(/s$/i, '')));

/** `text` has plain quotes. `rest` is without the phrases, which ask for nothing else. */
export function phrasesToCut(text: string): { phrases: string[]; rest: string } {
  const phrases: string[] = [];
  let [isCut, rest] = [false, ''];
  for (const [at, part] of text.split(/"([^"]+)"/).entries()) {
    const isQuote = at % 2 === 1;
    if (!isQuote) isCut = JOINT.test(part) ? isCut : CUTTING.test(part);
    const isPhrase = isQuote && isCut && !isFillers(part);
    if (isPhrase) phrases.push(part);
    rest += isPhrase ? '""' : isQuote ? `"${part}"` : part;
  }
  return { phrases, rest };
}
