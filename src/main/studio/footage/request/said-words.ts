// The phrases that a request cuts or mutes: Cut "as I said", and the part where he says "thank you".
import { splitWords } from '../../../../shared/text/strings.ts';
import { isHesitation } from '../../../../shared/video/footage/hesitations.ts';

const VERB = '(?:cut|remove|delete|drop|lose|take out)|(?:شيل|[اإ]حذف|[اإ]مسح|قص|[اإ]قطع|[اأ]زل)ي?';
/** After these, the quote is a moment. */
const MOMENTS = 'before|until|till|after|from|to|between|and|then|but|قبل|بعد|لحد|من|لغاية|حتى';
/** After these, it is something that is shown. */
const SHOWN = 'card|title|caption|name';
/** From the verb up to the quote. */
const upToQuote = (verb: string, others: string) =>
  new RegExp(String.raw`(?<!\p{L})(?:${verb})(?:\s+(?!(?:${others})(?!\p{L}))[\p{L}'’]+){0,8}[\s:]*$`, 'iu');
const CUTTING = upToQuote(VERB, `${MOMENTS}|${SHOWN}`);
const MUTING = upToQuote('mute|bleep|beep|silence|(?:اكتم|كتم|ميوت)ي?', MOMENTS);
/** Between a quote and the next one, which then has the same verb. */
const JOINT = /^[\s.,،;؛]*(?:(?:and|or|then|also|as well as|و)\s*)*$/iu;

/** «um» and "uhs" are cut wherever they are said. */
const isFillers = (quote: string) =>
  splitWords(quote).every((word) => isHesitation(word) || isHesitation(word.replace(/s$/i, '')));

/** `text` has plain quotes. `rest` is without the phrases, which ask for nothing else. */
export function phrasesIn(text: string): { cut: string[]; muted: string[]; rest: string } {
  const cut: string[] = [];
  const muted: string[] = [];
  let list: string[] | undefined;
  let rest = '';
  const parts = text.split(/"([^"]+)"/);
  for (const [at, part] of parts.entries()) {
    if (at % 2 === 0) {
      if (!JOINT.test(part)) list = MUTING.test(part) ? muted : CUTTING.test(part) ? cut : undefined;
      // Without its phrase, the verb would mute the whole recording.
      const isBefore = list === muted && at < parts.length - 1;
      rest += isBefore ? part.replace(MUTING, ' ') : part;
    } else if (list && !isFillers(part)) {
      list.push(part);
      rest += '""';
    } else rest += `"${part}"`;
  }
  return { cut, muted, rest };
}
