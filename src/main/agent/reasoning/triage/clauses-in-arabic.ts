// Whether an Arabic request asks or gives an order. Arabic joins its clauses with a letter, so each is looked at alone.
import { openingOf } from '../../../../shared/agent/spoken/request-openings.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';

const CLAUSE_END = /[.!?؟،,;؛\n]+|\s(?=و\p{L}{3})/u;
const JOINED_AND = /^و(?=\p{L}{3})/u;
/** "Could you turn the light down?" ends like a question, and is none. */
const POLITE = new RegExp(
  anyOf(
    'ممكن, تقدر, ينفع, يمكنك, تستطيع, عايز, عاوز, محتاج, أريد, اريد, أبي, ابي, أبغى, بدي, ياريت, يا ريت, لو سمحت, من فضلك',
  ),
);

/** «محتاجة إيصال اللابتوب»: whoever wants a thing wants it fetched or made. */
const WANTS = /^\s*(?:[أا]نا\s+)?(?:عايز|عاوز|محتاج|[أا]ريد|[أا]ب[يغ]ى?|بدي)[ةه]?\s/u;

export const arabicClauses = (text: string): string[] =>
  text.split(CLAUSE_END).filter((clause) => clause.trim());

/** Null when it cannot be told. */
export function readArabicRequest(text: string): 'asks' | 'orders' | null {
  const clauses = arabicClauses(text);
  const kinds = clauses.flatMap((clause, at) => {
    const openings = [openingOf(clause), at > 0 ? openingOf(clause.replace(JOINED_AND, '')) : null];
    return openings.flatMap((opening) => opening?.kind ?? []);
  });
  if (kinds.some((kind) => kind !== 'question')) return 'orders';
  if (kinds.length === 0 && clauses.some((clause) => WANTS.test(clause))) return 'orders';
  return kinds.length > 0 || (/[?؟]\s*$/.test(text) && !POLITE.test(text)) ? 'asks' : null;
}
