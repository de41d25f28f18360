// Which documents bear the day on which they are written. A letter does, and the cover of a report. On all others a date is for
// the writer to give: house rules and forms have none, and that of an invoice or of minutes may be another day.
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';
import { ARABIC } from '../../../../shared/times/words/arabic.ts';
import { ENGLISH } from '../../../../shared/times/words/english.ts';
import { textOf, textsIn } from '../text/spans.ts';
import type { DocumentKind } from './kinds.ts';
import type { DocLayout } from './layout.ts';
import { headAt } from './letter.ts';

const YEAR = String.raw`(?<!\d)(?:19|20)\d\d(?!\d)`;
const MONTH = anyOf([...ENGLISH.month, ...ARABIC.month].map(([names]) => names).join());
const DATE = new RegExp(
  `${YEAR}|\\d(?:st|nd|rd|th)?\\s+${MONTH}${WORD_END}|${WORD_START}${MONTH}\\s+\\d`,
  'iu',
);
const LINES_AT_HEAD = 8;
const LONGEST_DATE_LINE = 45;
/** "Date: ____", or a date that is named so, wherever it stands. */
const NAMED_DATE = new RegExp(
  `${WORD_START}${anyOf('date, datum, fecha, data, tarih, التاريخ, تاريخ')}\\s*:?\\**\\s*(?:_{3,}|\\d)`,
  'iu',
);

function hasOwnDate(blocks: readonly MarkdownBlock[], kind: DocumentKind): boolean {
  if (textsIn(blocks).some((runs) => NAMED_DATE.test(textOf(runs)))) return true;
  const isLetter = kind === 'letter';
  const head = textsIn(isLetter ? blocks.slice(0, headAt(blocks)) : blocks).slice(0, LINES_AT_HEAD);
  return head
    .flatMap((runs) => textOf(runs).split('\n'))
    .some((line) => (!isLetter || line.length <= LONGEST_DATE_LINE) && DATE.test(normalizeArabic(line)));
}

export const isDated = (kind: DocumentKind, { cover }: DocLayout, blocks: readonly MarkdownBlock[]) =>
  (kind === 'letter' || cover) && !hasOwnDate(blocks, kind);
