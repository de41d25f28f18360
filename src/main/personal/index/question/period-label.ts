// What a period is called where a model reads of it: "last week", "in May", "on Friday 20 Feb".
import { midnightAfter } from '../../../../shared/basics/time.ts';
import { type Day, isDate } from '../../../../shared/times/grammar/calendar.ts';
import type { Side, Span } from '../../../../shared/times/spans.ts';

const DAYS_BEFORE = ['today', 'yesterday', 'the day before yesterday'];

function countedLabel(said: Day): string | null {
  if (said.kind === 'past') {
    const isOne = said.count === 1 && said.unit !== 'day';
    return isOne ? `the last ${said.unit}` : `the last ${said.count} ${said.unit}s`;
  }
  if (said.kind !== 'period' || said.ahead === undefined || said.ahead > 0) return null;
  const { unit, ahead } = said;
  if (unit === 'day') return DAYS_BEFORE[-ahead] ?? `${-ahead} days ago`;
  return ahead === 0 ? `this ${unit}` : ahead === -1 ? `last ${unit}` : `${-ahead} ${unit}s ago`;
}

function dayAndMonth(date: Date): string {
  return `${date.getDate()} ${date.toLocaleDateString('en-GB', { month: 'short' })}`;
}

/** A date in a month is called as in `text`: "5th of march". */
export function labelOf(said: Day, { first, next }: Span, side: Side, text: string): string {
  const counted = countedLabel(said);
  if (counted) return counted;
  if (said.kind === 'year') return `in ${said.year}`;
  if (said.kind === 'part') {
    const { part, of, which } = said;
    const name = first.toLocaleDateString('en-GB', { month: 'long' });
    if (part === 'month' && !said.count) return of.kind === 'year' ? `in ${name} ${of.year}` : `in ${name}`;
    if (part === 'weekend' && side < 0) return which === 'last' ? 'last weekend' : 'at the weekend';
    if (part === 'day' && of.kind === 'part')
      return text.toLowerCase().replace(/^(?:(?:on|at|in|by|for|from|till|until|before|the) )+/, '');
  }
  const last = midnightAfter(next, -1);
  const weekday =
    isDate(said) && side < 0 ? '' : `${first.toLocaleDateString('en-GB', { weekday: 'long' })} `;
  return `on ${weekday}${dayAndMonth(first)}${last > first ? ` to ${dayAndMonth(last)}` : ''}`;
}

/** Without its "on" or "in", as it stands behind "since". */
export const plain = (label: string) => label.replace(/^(?:on|in) /, '');
