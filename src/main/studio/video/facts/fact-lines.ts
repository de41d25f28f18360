// The text form of facts: one line each, as a model reads and writes them.
import { isOneOf } from '../../../../shared/basics/records.ts';
import { KINDS, type Fact } from '../../../../shared/video/fact.ts';
import { normalizeNumber, numbersIn, sameNumber } from './numbers.ts';
import { clean, cut, shortLines } from './one-line.ts';

const BULLET = /^[-*•]\s*/;
const ID = /^f\d+$/i;
/** The words of a quote, and who said them. */
const QUOTE_WITH_AUTHOR = /^(.*\S)\s[—–-]\s+([^—–-]{2,40})$/;

/** "f3|Acme|num|Revenue reached 1.2bn in 2024, up 15%" */
export function factLine({ id, entity, kind, text, author, onlyIf }: Fact): string {
  const said = kind === 'quote' && author ? ` — ${clean(author)}` : '';
  const condition = onlyIf ? ` (only if ${onlyIf})` : '';
  return `${id}|${clean(entity) || '-'}|${kind}|${cut(text)}${said}${condition}`;
}

/** A fact of any length as facts of one short line each. The number goes with the line that holds it. */
export function splitFact({ value, ...fact }: Fact): Fact[] {
  const lines = shortLines(fact.text);
  return lines.map((text) => {
    const numbers = numbersIn(text);
    const holdsValue =
      value !== undefined && (lines.length === 1 || numbers.some((number) => sameNumber(number, value)));
    const kind = fact.kind === 'num' && lines.length > 1 && numbers.length === 0 ? 'claim' : fact.kind;
    return { ...fact, kind, text, ...(holdsValue && { value }) };
  });
}

function parseFactLine(line: string): Fact[] {
  const [id = '', entity = '', kindField = '', ...rest] = line.trim().replace(BULLET, '').split('|');
  const kind = kindField.trim().toLowerCase();
  const text = rest.join('|').trim();
  if (!ID.test(id.trim()) || !isOneOf(kind, KINDS) || text === '') return [];

  const [, words, author] = (kind === 'quote' && QUOTE_WITH_AUTHOR.exec(text)) || [];
  const value = kind === 'num' ? normalizeNumber(text) : null;
  return splitFact({
    id: id.trim().toLowerCase(),
    entity: entity.trim() || '-',
    kind,
    text: words ?? text,
    ...(author && { author: author.trim() }),
    ...(value !== null && { value }),
  });
}

/** Lines of any other form are left out. The ids stay as they were written. */
export function parseFactLines(text: string): Fact[] {
  return text.split('\n').flatMap(parseFactLine);
}
