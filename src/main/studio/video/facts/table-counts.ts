// What people count and add up in a table beyond its columns. A video may work out no figure, so it is told them:
// each row across the columns that are measured alike, how often one of two such columns is ahead, and how many rows
// say the same in words, with what those come to.
import { roundTo, sum } from '../../../../shared/basics/numbers.ts';
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import { isTotalRow } from '../../../abilities/documents/workbook/list-header.ts';
import { formatPlain } from './numbers.ts';
import { clean } from './one-line.ts';
import { addsUp, areYears, type Cell, type Column, isBlank, isTime, labelled } from './table-column.ts';

const isNumber = (number: number | null | undefined): number is number => typeof number === 'number';

function counted(entity: string, name: string, value: number): Fact {
  return { id: '', entity, kind: 'num', text: labelled(name, formatPlain(value)), value, tags: ['computed'] };
}

/** Columns by what they have in common, if anything. None where one already says what the others come to. */
function grouped(columns: readonly Column[], commonOf: (column: Column) => string | null): Column[][] {
  if (columns.some(({ header }) => isTotalRow([header]))) return [];
  const groups = Map.groupBy(columns.filter(addsUp), commonOf);
  return [...groups].flatMap(([common, group]) => (common === null || group.length < 2 ? [] : [group]));
}

/** Every heading may begin with "Number of". */
const SAYS_NO_KIND = wordSet('the and for number عدد');
const wordsOf = (header: string) =>
  new Set((normalizeForMatch(header).match(/\p{L}{3,}/gu) ?? []).filter((word) => !SAYS_NO_KIND.has(word)));

/** Columns that can be added to each other, because a unit, a time or a shared word says that they are of one kind. */
function alike(columns: readonly Column[]): Column[][] {
  const words = columns.flatMap(({ header }) => [...wordsOf(header)]);
  const sharedIn = (header: string) =>
    [...wordsOf(header)].filter((word) => words.indexOf(word) !== words.lastIndexOf(word));
  const kindOf = (column: Column) =>
    column.measure || (isTime(column) ? 'time' : sharedIn(column.header).join(' ')) || null;
  return grouped(columns, kindOf);
}

/** Each row across the columns that are measured alike, as a column of its own: "spring + summer", "Jan + … + Dec". */
export function sumsOfColumns(columns: readonly Column[]): Column[] {
  return alike(columns).flatMap((group): Column[] => {
    const [first, ...others] = group;
    const last = others.at(-1);
    if (!first || !last || areYears(first, last)) return [];
    return [
      {
        ...first,
        header: `${first.header} +${others.length > 1 ? ' … +' : ''} ${last.header}`,
        numbers: first.numbers.map((_, row) => {
          const numbers = group.map(({ numbers: all }) => all[row]).filter(isNumber);
          return numbers.length > 0 ? roundTo(sum(numbers), 2) : null;
        }),
        isMixed: group.some(({ isMixed }) => isMixed),
        isSum: true,
      },
    ];
  });
}

/** Of two columns that are measured alike, such as the goals of two sides: in how many rows each is ahead. */
export function comparedRows(columns: readonly Column[]): Fact[] {
  return grouped(columns, ({ measure }) => measure).flatMap(([one, other, ...more]) => {
    if (!one || !other || more.length > 0) return [];
    const differences = one.numbers.flatMap((number, row) => {
      const against = other.numbers[row];
      return isNumber(number) && isNumber(against) && !one.isTotal(row) ? [number - against] : [];
    });
    // Where one is ahead in every row, they are no two sides: orders and what they came to.
    const [won, lost] = [differences.filter((each) => each > 0), differences.filter((each) => each < 0)];
    if (won.length === 0 || lost.length === 0) return [];
    const rows = (name: string, count: number) => counted('-', `Rows with ${name}`, count);
    return [
      rows(`more ${one.header} than ${other.header}`, won.length),
      rows(`more ${other.header} than ${one.header}`, lost.length),
      rows(`as much ${one.header} as ${other.header}`, differences.length - won.length - lost.length),
    ];
  });
}

/** Words that come twice on average sort the rows: how many each has, and what the numbers of those come to. */
export function countedWords(
  header: string,
  cells: readonly (Cell | undefined)[],
  columns: readonly Column[],
  { isTotal, most }: { isTotal: (row: number) => boolean; most: number },
): Fact[] {
  const filled = cells.flatMap((cell, row) =>
    isBlank(cell) || isTotal(row) ? [] : [{ word: clean(cell), row }],
  );
  const groups = Map.groupBy(filled, ({ word }) => word.toLowerCase());
  if (groups.size === filled.length) return [];
  const different = counted('-', `Different ${header}`, groups.size);
  if (groups.size > Math.min(most, filled.length / 2)) return [different];
  const sorted = [...groups.values()].flatMap((group) => {
    const name = group[0]?.word ?? '-';
    const totals = columns.flatMap((column) => {
      const numbers = group.map(({ row }) => column.numbers[row]).filter(isNumber);
      const isTold = numbers.length > 1 && addsUp(column) && !column.isMixed;
      return isTold ? [counted(name, `Total ${column.header}`, roundTo(sum(numbers), 2))] : [];
    });
    return [counted(name, `Rows with this ${header}`, group.length), ...totals];
  });
  return [different, ...sorted];
}
